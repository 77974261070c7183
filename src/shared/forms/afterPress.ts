/** A finger takes the focus along only once it is lifted, and its click comes then. After a long press there is none. */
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

/**
 * Runs at once, or when the press is over: a message that appears while a button is being pressed would move it away, and
 * the press would be lost.
 */
export function afterPress(run: () => void) {
  if (isPressed) waiting.push(run)
  else run()
}
