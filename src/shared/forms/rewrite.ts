/**
 * Replaces the typed text and keeps the caret at its digit; browsers would move it to
 * the end. After deleting, the caret skips separators, as they would only come back.
 */
export function rewrite(control: HTMLInputElement, text: string, { inputType = '' }: Partial<InputEvent>) {
  const { selectionStart, value } = control
  if (text === value) return
  control.value = text
  // E-mail fields have no `selectionStart`.
  const behind = value.slice(selectionStart ?? Infinity)
  if (!behind) return
  const digitsBehind = behind.replace(/\D/g, '').length
  const next = text.search(new RegExp(`(\\d\\D*){${digitsBehind}}$`))
  const isSame = text.endsWith(behind) && !inputType.startsWith('delete')
  const caret = isSame ? text.length - behind.length
    : inputType.endsWith('Forward') ? next : text.slice(0, next).replace(/\D+$/, '').length
  control.setSelectionRange(caret, caret)
}
