const FIELDS = ':is(input, textarea, select, [role="combobox"]):not(:disabled)'

/**
 * On a page of questions, the return key leads to the next field, and only sends in the last one: questions further down
 * would go out unanswered, maybe unseen. An answer that has the focus but isn't chosen yet is chosen first.
 */
export function goToNextField(event: KeyboardEvent) {
  const field = event.target
  if (!(field instanceof HTMLInputElement) || event.defaultPrevented || event.isComposing) return
  if (field.type === 'radio' && !field.checked) {
    event.preventDefault()
    return field.click()
  }
  const isOther = (one: Element) => field.type !== 'radio' || one.getAttribute('name') !== field.name
  const fields = [...field.form?.elements ?? []].filter((one) => one === field || (one.matches(FIELDS) && isOther(one))) as HTMLElement[]
  const next = fields[fields.indexOf(field) + 1]
  if (!next) return
  event.preventDefault()
  // Of a question that is answered, focus the chosen answer: the return key would choose any other one.
  const chosen = field.form!.querySelector<HTMLElement>(`[type="radio"][name="${next.getAttribute('name')}"]:checked`)
  ;(chosen ?? next).focus()
}
