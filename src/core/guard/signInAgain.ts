import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'
import type { RouteParams } from '../routes'
import { endInTab } from '../storage/tab'
import { addressParams, encodeParams } from '../wayBack'

/** Whoever has only just signed in is still on the way to the page that they wanted before. */
export function wantedAfter(state: string, params: RouteParams): RouteParams {
  if (OV_CONSTANTS.STATES_WITHOUT_AUTH.includes(state)) return { next: params.next, params: params.next_param ?? params.params }
  return { next: state, params: encodeParams(addressParams(state, params)) }
}

/**
 * Sign-in opens, and leads on to the wanted page afterwards, unless that was left by somebody else. Whoever had a session here
 * learns that it has ended.
 */
export function signInAgain(state?: string, params: RouteParams = {}, triggerTouchIdLogin: boolean | null = null) {
  const { rootScope, services: { accountsService, Divurodarez } } = Orvia
  rootScope.hasSessionEnded ||= !!Divurodarez.headers.authorization
  const wanted = state ? wantedAfter(state, params) : {}
  endInTab(() => accountsService.logout(true, triggerTouchIdLogin, wanted), wanted.next as string | undefined, !!triggerTouchIdLogin)
}

declare module '../orvia' {
  interface RootScope {
    /** Not by the member's own wish: sign-in says so. */
    hasSessionEnded?: boolean
  }
}
