import type { RouteParams } from './routes'
import { plainParams, router } from './router'
import { inTab } from './storage/stored'

/** What pages note as they open. With no more than that in its address a page still stands at its beginning. */
const beginnings = inTab<Record<string, RouteParams>>('beginnings')
export const beginningOf = (page: string) => beginnings.get()?.[page]

/**
 * A screen notes its search, filter or page in its own address: no new entry in the history, and the screen lives on.
 * A link that changes the same parameters still opens it anew. `isBeginning`: nobody has searched there yet.
 */
export function noteInAddress(changes: RouteParams, isBeginning = false) {
  const name = router.globals.current.name!
  // The member is on the way to another screen, and stays so.
  if (router.globals.transition && router.globals.transition.to().name !== name) return
  if (isBeginning) beginnings.set({ ...beginnings.get(), [name]: changes })
  const noted = router.stateRegistry.get(name)!.$$state!().parameters().filter(({ id, dynamic }) => id in changes && !dynamic)
  const set = (dynamic: boolean) => { for (const param of noted) param.dynamic = dynamic }
  // The router decides as the change begins which screens it enters anew.
  set(true)
  try {
    const params = { ...plainParams(router.globals.params), ...changes }
    return router.stateService.go(name, params, { location: 'replace', inherit: false })
  } finally {
    set(false)
  }
}
