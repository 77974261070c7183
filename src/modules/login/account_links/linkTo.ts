import { Orvia } from '@/core/orvia'
import { plainParams, router } from '@/core/router'
import type { RouteParams } from '@/core/routes'

/** Address of a screen that leads back to the one that shows now. */
export function linkTo(state: string, params: RouteParams = {}) {
  const { current, params: own } = router.globals
  return router.stateService.href(
    state, Orvia.services.commonUtils.withBackRecord(state, params, current.name, plainParams(own)))!
}
