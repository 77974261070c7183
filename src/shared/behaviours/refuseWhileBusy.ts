const BUSY = 'button[aria-busy="true"]'

/** What is under way isn't begun a second time, however often its button is pressed. */
export const refuseWhileBusy = () => addEventListener('click', (event) => {
  if (!(event.target as Element).closest?.(BUSY)) return
  event.preventDefault()
  event.stopImmediatePropagation()
}, true)
