import type { TransitionOptions } from '@uirouter/core'
import { router } from '@/core/router'
import { decodeParams } from '@/shared/commonUtils/navigation/backParams'

/** Opens a screen with the way back that it had, if the member came from there. */
export function returnTo(state: string, options?: TransitionOptions) {
  const { back, params = {} } = decodeParams(router.globals.params.params)
  return router.stateService.go(state, back === state ? params : {}, options)
}
