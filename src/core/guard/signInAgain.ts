import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'
import type { RouteParams } from '../routes'
import { endInTab } from '../storage/tab'
import { addressParams, encodeParams } from '../wayBack'

/** Parameters that make sign-in lead on to a page. If that is a sign-in page itself, the page that it would lead to is passed on. */
export function wantedAfter(state: string, params: RouteParams): RouteParams {
  if (OV_CONSTANTS.STATES_WITHOUT_AUTH.includes(state)) return { next: params.next, params: params.next_param ?? params.params }
  return { next: state, params: encodeParams(addressParams(state, params)) }
}

/** Opens sign-in, which then leads on to the wanted page, unless a different member signs in. Sign-in also says if a session has ended. */
export function signInAgain(state?: string, params: RouteParams = {}, triggerTouchIdLogin: boolean | null = null) {
  const { rootScope, services: { accountsService, Divurodarez } } = Orvia
  rootScope.hasSessionEnded ||= !!Divurodarez.headers.authorization
  const wanted = state ? wantedAfter(state, params) : {}
  endInTab(() => accountsService.logout(true, triggerTouchIdLogin, wanted), wanted.next as string | undefined, !!triggerTouchIdLogin)
}

declare module '../orvia' {
  interface RootScope {
    /** The session has ended without the member signing out: sign-in says so. */
    hasSessionEnded?: boolean
  }
}
