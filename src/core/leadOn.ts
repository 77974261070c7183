import { latestTarget } from './guard'
import type { RouteParams } from './routes'
import { router } from './router'

/**
 * From a page that leads on at once: it leaves no entry in the history, and hands over its own way back instead of itself.
 * Members who are on their way elsewhere stay there.
 */
export async function leadOn(state: string, params: RouteParams = {}) {
  const { current, params: { params: wayBack } } = router.globals
  if (latestTarget !== current.name) return
  await router.stateService.go(state, { ...wayBack ? { params: wayBack as string } : {}, ...params }, { location: 'replace' })
}
