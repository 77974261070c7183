import { Orvia } from '../orvia'
import type { RouteParams } from '../routes'
import { endInTab } from '../storage/tab'
import { addressParams, encodeParams } from '../wayBack'

/**
 * Sign-in opens, and leads on to the wanted page afterwards, unless that was left by somebody else. Whoever had a session here
 * learns that it has ended.
 */
export function signInAgain(state?: string, params: RouteParams = {}, triggerTouchIdLogin: boolean | null = null) {
  const { rootScope, services: { accountsService, Divurodarez } } = Orvia
  rootScope.hasSessionEnded ||= !!Divurodarez.headers.authorization
  const wanted = state ? { next: state, params: encodeParams(addressParams(state, params)) } : {}
  endInTab(() => accountsService.logout(true, triggerTouchIdLogin, wanted), state)
}

declare module '../orvia' {
  interface RootScope {
    /** Not by the member's own wish: sign-in says so. */
    hasSessionEnded?: boolean
  }
}
