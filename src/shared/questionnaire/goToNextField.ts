/** A list that opens over a field (`picker`) belongs to it, so the search and the options in there are no fields of their own. */
const FIELDS = ':is(input, textarea, select, [role="combobox"]):not(:disabled, .picker *)'
const SECOND_PRESS = 500

/** Shaky hands press twice, or too long. A field that was reached just now ignores that, or it would count as an answer. */
function refuseSecondPress(field: HTMLElement, reached: number) {
  const refuse = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || (!event.repeat && event.timeStamp - reached > SECOND_PRESS)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  field.addEventListener('keydown', refuse, true)
  field.addEventListener('blur', () => field.removeEventListener('keydown', refuse, true), { once: true })
}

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
  const reached = chosen ?? next
  refuseSecondPress(reached, event.timeStamp)
  reached.focus()
}
