import { latestTarget } from '../guard/wantedPage'
import { router } from '../router'

const asking = new Set<{ page?: string, isUnasked: boolean }>()
// Some requests never settle, so forget all when their page closes.
router.transitionService.onExit({}, () => { asking.clear() })

/**
 * Requests data again that a page already shows: if that fails, the page says so itself and
 * no error page opens. `isUnasked`: the app does it by itself, so members hear of no failure.
 */
export async function askAgain<T>(ask: () => T, isUnasked = false): Promise<Awaited<T>> {
  const own = { page: latestTarget, isUnasked }
  asking.add(own)
  try {
    return await ask()
  } finally {
    asking.delete(own)
  }
}

/** Whether the page that is open or opening requests data with `askAgain`. */
export const isAskingAgain = () => [...asking].some(({ page }) => page === latestTarget)
/** Whether the app makes all `askAgain` requests by itself, so that members hear of no failure. */
export const isAskingUnasked = () => isAskingAgain() && [...asking].every(({ isUnasked }) => isUnasked)
