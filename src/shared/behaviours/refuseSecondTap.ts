const TIME = 500
const SPACE = 30
const CONTROLS = 'button, a, input, select, textarea, summary, [role], .leaflet-container'

interface Press { at: number, x: number, y: number, control: Element, words: string | null }
let last: Press | undefined

/** Call this when a press has turned the page: its button stays, but now leads further, so a second tap is ignored. */
export const noteTurnedPage = () => { if (last) last.words = null }

/** A label counts as its field. */
const controlOf = (target: Element) => target.closest('label')?.control ?? target.closest(CONTROLS) ?? target

/**
 * Shaky hands tap twice. Ignores the second tap if it hits something new, such as a
 * button of the dialog that the first one opened. Clicks by keyboard always count.
 */
export const refuseSecondTap = () => addEventListener('click', (event) => {
  if (!event.detail) return
  const { clientX: x, clientY: y, timeStamp: at } = event
  const control = controlOf(event.target as Element)
  const press = { at, x, y, control, words: control.textContent }
  const isSecond = last && at - last.at < TIME && Math.hypot(x - last.x, y - last.y) < SPACE
  if (!isSecond || (control === last!.control && press.words === last!.words)) {
    last = press
    return
  }
  last!.at = at
  event.preventDefault()
  event.stopImmediatePropagation()
}, true)
