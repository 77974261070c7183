/** Milliseconds in which a click may follow `pointerup`. After a long press none does. */
const CLICK_COMES = 400

let isPressed = false
let waiting: (() => void)[] = []
let noClick: ReturnType<typeof setTimeout>

function end() {
  clearTimeout(noClick)
  isPressed = false
  const runs = waiting
  waiting = []
  if (runs.length) setTimeout(() => { for (const run of runs) run() })
}
addEventListener('pointerdown', () => {
  clearTimeout(noClick)
  isPressed = true
}, true)
addEventListener('pointerup', () => { noClick = setTimeout(end, CLICK_COMES) }, true)
for (const sign of ['click', 'pointercancel']) addEventListener(sign, end, true)

/** Runs at once, or after the click if a button is being pressed: a new message would move the button away. */
export function afterPress(run: () => void) {
  if (isPressed) waiting.push(run)
  else run()
}
