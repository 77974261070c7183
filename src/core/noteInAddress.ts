import type { RouteParams } from './routes'
import { plainParams, router } from './router'

/**
 * A screen notes its search, filter or page in its own address: no new entry in the history, and the screen lives on.
 * A link that changes the same parameters still opens it anew.
 */
export function noteInAddress(changes: RouteParams) {
  const name = router.globals.current.name!
  // The member is on the way to another screen, and stays so.
  if (router.globals.transition && router.globals.transition.to().name !== name) return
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
