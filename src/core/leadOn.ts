import { latestTarget } from './guard/wantedPage'
import { leaveFor } from './openPage'
import type { Page, ParamsOf } from './openPage'
import { router } from './router'

/**
 * Redirects from a page as soon as it opens. That page leaves no history entry, and "Back" on the next
 * one leads where it would have led here. Does nothing if the member is already opening another page.
 */
export async function leadOn<Name extends string>(page: Page<Name>, params?: ParamsOf<Name>) {
  const { current, params: { params: wayBack } } = router.globals
  if (latestTarget === current.name) await leaveFor<string>(page, { params: wayBack, ...params }, { replace: true })
}
