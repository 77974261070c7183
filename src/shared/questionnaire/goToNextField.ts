/** A list that opens over a field (`picker`) belongs to it, so the search and the options in there are no fields of their own. */
const FIELDS = ':is(input, textarea, select, [role="combobox"]):not(:disabled, .picker *)'
/** Fields that the return key would answer: it ticks boxes, and opens lists at an option that the next press chooses. */
const ANSWERED = '[type="checkbox"], [type="range"], [role="combobox"]'
const SECOND_PRESS = 500

/** Keeps the return key from answering the field that it has led to. A second press of a shaky hand is ignored, a later one leads on. */
function leaveUnanswered(field: HTMLInputElement, reached: number) {
  const leave = (event: KeyboardEvent) => {
    const isSecond = event.repeat || event.timeStamp - reached < SECOND_PRESS
    if (event.key !== 'Enter' || !(isSecond || field.matches(ANSWERED))) return
    event.preventDefault()
    event.stopImmediatePropagation()
    if (!isSecond) leadOn(event, field)
  }
  field.addEventListener('keydown', leave, true)
  field.addEventListener('blur', () => field.removeEventListener('keydown', leave, true), { once: true })
}

function leadOn(event: KeyboardEvent, field: HTMLInputElement) {
  const form = field.form!
  const isOther = (one: Element) => field.type !== 'radio' || one.getAttribute('name') !== field.name
  const fields = [...form.elements].filter((one) => one === field || (one.matches(FIELDS) && isOther(one)))
  const isOpen = field.matches(`${ANSWERED}, [type="radio"]:not(:checked)`)
  const next = fields[fields.indexOf(field) + 1] ?? (isOpen && form.querySelector('[type="submit"]'))
  if (!next) return
  event.preventDefault()
  // Of a question that is answered, focus the chosen answer: the arrows start from there.
  const reached = (form.querySelector(`[type="radio"][name="${next.getAttribute('name')}"]:checked`) ?? next) as HTMLInputElement
  leaveUnanswered(reached, event.timeStamp)
  reached.focus()
}

/**
 * On a page of questions, the return key leads to the next field, and only sends in the last one: questions further down
 * would go out unanswered, maybe unseen. It answers nothing: the space bar and the arrows do. From a last question
 * without an answer it leads to the button.
 */
export function goToNextField(event: KeyboardEvent) {
  const field = event.target
  if (field instanceof HTMLInputElement && field.form && !event.defaultPrevented && !event.isComposing) leadOn(event, field)
}
