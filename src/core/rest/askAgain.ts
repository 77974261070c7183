import { latestTarget } from '../guard/wantedPage'
import { router } from '../router'

const asking = new Set<{ page?: string, isUnasked: boolean }>()
// Some questions never end: once their page has closed, nobody waits for the answer.
router.transitionService.onExit({}, () => { asking.clear() })

/**
 * For what a page shows already: when it can't be read once more, the page says so itself and no error page takes its place.
 * Of a failure that no member has asked for, nobody hears.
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

/** Whether the page that is open, or on its way, is asking again. */
export const isAskingAgain = () => [...asking].some(({ page }) => page === latestTarget)
/** Whether it does so by itself alone. */
export const isAskingUnasked = () => isAskingAgain() && [...asking].every(({ isUnasked }) => isUnasked)
