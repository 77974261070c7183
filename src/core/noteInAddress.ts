import type { RouteParams } from './routes'
import { plainParams, router } from './router'
import { inTab } from './storage/stored'

/** By page: the parameters in its address before the member searches. With only these the page counts as just opened. */
const beginnings = inTab<Record<string, RouteParams>>('beginnings')
export const beginningOf = (page: string) => beginnings.get()?.[page]

/**
 * Writes a screen's search, filter or page number into its address, without reopening the screen or adding
 * to the history. Links with other values still reopen it. `isBeginning`: the member hasn't searched yet.
 */
export function noteInAddress(changes: RouteParams, isBeginning = false) {
  const name = router.globals.current.name!
  // Another screen is opening: don't interrupt it.
  if (router.globals.transition && router.globals.transition.to().name !== name) return
  if (isBeginning) beginnings.set({ ...beginnings.get(), [name]: changes })
  const noted = router.stateRegistry.get(name)!.$$state!().parameters().filter(({ id, dynamic }) => id in changes && !dynamic)
  const set = (dynamic: boolean) => { for (const param of noted) param.dynamic = dynamic }
  // The router reads `dynamic` only as the change begins, so it is set just for this call.
  set(true)
  try {
    const params = { ...plainParams(router.globals.params), ...changes }
    return router.stateService.go(name, params, { location: 'replace', inherit: false })
  } finally {
    set(false)
  }
}
