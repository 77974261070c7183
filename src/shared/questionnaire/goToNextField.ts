/** A list that opens over a field (`picker`) belongs to it, so the search and the options in there are no fields of their own. */
const FIELDS = ':is(input, textarea, select, [role="combobox"]):not(:disabled, .picker *)'
/** Fields that take the return key themselves. */
const OWN_USE = 'textarea, select'
/** Fields that don't say whether they are answered, and choices that are still open. */
const MAY_BE_OPEN = '[type="checkbox"], [type="range"], [role="combobox"], [type="radio"]:not(:checked)'
const SECOND_PRESS = 500

/**
 * Shaky hands press twice, or too long. A field that was reached just now ignores that: further questions would be passed over,
 * or the page sent. Once something is typed, only a key that is held down is ignored.
 */
function refuseSecondPress(field: Element, reached: number) {
  const refuse = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.target !== field || (!event.repeat && event.timeStamp - reached > SECOND_PRESS)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  // On the window, so that it comes before `goToNextField`.
  window.addEventListener('keydown', refuse, true)
  field.addEventListener('input', () => { reached = -Infinity }, { once: true })
  field.addEventListener('blur', () => window.removeEventListener('keydown', refuse, true), { once: true })
}

/**
 * On a page of questions, the return key leads to the next field, and only sends in the last one: questions further down
 * would go out unanswered, maybe unseen. It never answers: elsewhere it ticks boxes and opens lists, here the space bar
 * does, so this has to run before the fields' own listeners (`.capture`). From a last question that may be open it leads to the button.
 */
export function goToNextField(event: KeyboardEvent) {
  const field = event.target as HTMLInputElement
  if (!field.form || !field.matches(FIELDS) || field.matches(OWN_USE) || event.isComposing) return
  const isOther = (one: Element) => field.type !== 'radio' || one.getAttribute('name') !== field.name
  const fields = [...field.form.elements].filter((one) => one === field || (one.matches(FIELDS) && isOther(one)))
  const next = fields[fields.indexOf(field) + 1] ?? (field.matches(MAY_BE_OPEN) && field.form.querySelector('[type="submit"]'))
  if (!next) return
  event.preventDefault()
  event.stopPropagation()
  // Of a question that is answered, focus the chosen answer: the arrows start from there.
  const chosen = field.form.querySelector(`[type="radio"][name="${next.getAttribute('name')}"]:checked`)
  const reached = (chosen ?? next) as HTMLElement
  refuseSecondPress(reached, event.timeStamp)
  reached.focus()
}
