const BUSY = 'button[aria-busy="true"]'

/** Ignores clicks on busy buttons, so that nothing is sent twice. */
export const refuseWhileBusy = () => addEventListener('click', (event) => {
  if (!(event.target as Element).closest?.(BUSY)) return
  event.preventDefault()
  event.stopImmediatePropagation()
}, true)
