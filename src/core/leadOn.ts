import { latestTarget } from './guard/wantedPage'
import { leaveFor } from './openPage'
import type { Page, ParamsOf } from './openPage'
import { router } from './router'

/**
 * For pages that redirect at once: they leave no history entry, and pass on their
 * own way back. Does nothing if the member is already opening another page.
 */
export async function leadOn<Name extends string>(page: Page<Name>, params?: ParamsOf<Name>) {
  const { current, params: { params: wayBack } } = router.globals
  if (latestTarget === current.name) await leaveFor<string>(page, { params: wayBack, ...params }, { replace: true })
}
