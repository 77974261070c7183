import { latestTarget } from './guard/wantedPage'
import { leaveFor } from './openPage'
import type { Page, ParamsOf } from './openPage'
import { router } from './router'

/**
 * From a page that leads on at once: it leaves no entry in the history, and hands over its own way back instead of itself.
 * Members who are on their way elsewhere stay there.
 */
export async function leadOn<Name extends string>(page: Page<Name>, params?: ParamsOf<Name>) {
  const { current, params: { params: wayBack } } = router.globals
  if (latestTarget === current.name) await leaveFor<string>(page, { params: wayBack, ...params }, { replace: true })
}
