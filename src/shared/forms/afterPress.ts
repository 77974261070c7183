let isPressed = false
const ends = ['pointerup', 'pointercancel'] as const

addEventListener('pointerdown', () => { isPressed = true }, true)
for (const end of ends) addEventListener(end, () => { isPressed = false }, true)

/**
 * Runs at once, or when the mouse or finger has been lifted: a message that appears while a button is being pressed
 * would move it away, and the press would be lost.
 */
export function afterPress(run: () => void) {
  if (!isPressed) return run()
  const lifted = new AbortController()
  for (const end of ends) {
    addEventListener(end, () => {
      lifted.abort()
      setTimeout(run)
    }, { capture: true, signal: lifted.signal })
  }
}
