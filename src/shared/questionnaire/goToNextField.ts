const FIELDS = ':is(input, textarea, select, [role="combobox"]):not(:disabled)'

/**
 * For pages of questions, where the return key would send what stands below unanswered, maybe unseen: it leads to the next
 * field instead. In the last one it sends, as in any form. An answer that is only focused is chosen first, as ticks are.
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
  next.focus()
}
