import { latestTarget } from '@/core/guard'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'

/** From an address that first has to ask where it leads, unless the member has gone elsewhere meanwhile. */
export async function leadOn(from: string, state: string, params: RouteParams) {
  if (latestTarget === from) await router.stateService.go(state, params, { location: 'replace' })
}
