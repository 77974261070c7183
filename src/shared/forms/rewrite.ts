/**
 * Puts `text` in the place of what was typed. Browsers lead the caret to its end; here it stays at its digit. Whoever deletes
 * goes on at the next digit on that side: what stands between two of them comes back by itself.
 */
export function rewrite(control: HTMLInputElement, text: string, { inputType = '' }: Partial<InputEvent>) {
  const { selectionStart, value } = control
  if (text === value) return
  control.value = text
  // Fields for e-mail addresses tell no caret.
  const behind = value.slice(selectionStart ?? Infinity)
  if (!behind) return
  const digitsBehind = behind.replace(/\D/g, '').length
  const next = text.search(new RegExp(`(\\d\\D*){${digitsBehind}}$`))
  const isSame = text.endsWith(behind) && !inputType.startsWith('delete')
  const caret = isSame ? text.length - behind.length
    : inputType.endsWith('Forward') ? next : text.slice(0, next).replace(/\D+$/, '').length
  control.setSelectionRange(caret, caret)
}
