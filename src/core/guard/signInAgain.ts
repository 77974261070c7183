import { Orvia } from '../orvia'
import type { RouteParams } from '../routes'
import { addressParams, encodeParams } from '../wayBack'

/** Sign-in opens and leads on to the wanted page afterwards. Whoever had a session here learns that it has ended. */
export function signInAgain(state?: string, params: RouteParams = {}) {
  const { rootScope, services: { accountsService, Divurodarez } } = Orvia
  rootScope.hasSessionEnded ||= !!Divurodarez.headers.authorization
  accountsService.logout(true, null, state ? { next: state, params: encodeParams(addressParams(state, params)) } : {})
}

declare module '../orvia' {
  interface RootScope {
    /** Not by the member's own wish: sign-in says so. */
    hasSessionEnded?: boolean
  }
}
