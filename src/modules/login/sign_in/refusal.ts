import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import type { SignInContext } from './secondStep'

/** What the platform returns when it refuses a sign-in. */
export interface SignInRefusal {
  email_unclaimed?: string[]
  error_message?: string[]
  registration_data_error?: unknown[]
  plan?: unknown
  user_client_details?: object
}

/** The page that a member needs before sign-in can work. Undefined if the sign-in screen itself says what is wrong. */
export function stateAfterRefusal(
  refusal: SignInRefusal, sent: { username?: string }, { next, params, rememberMe, setupTouchId }: SignInContext,
): { state: string, params?: RouteParams } | undefined {
  const { encodeParams } = Orvia.services.commonUtils
  const { COMPLETE_REGISTRATION, EMAIL_UNCLAIMED, PLAN_UNAPPROVED, REGISTERED_ON_CLIENT } = OV_CONSTANTS.ROUTE_STATES

  if (refusal.user_client_details) {
    return { state: REGISTERED_ON_CLIENT, params: { loginData: refusal.user_client_details } }
  }
  // The page about an unconfirmed address needs the e-mail address, which sign-in by a link doesn't have.
  if (refusal.email_unclaimed && sent.username) return { state: EMAIL_UNCLAIMED, params: { email: sent.username } }
  if (refusal.error_message) return
  if (refusal.registration_data_error) {
    return { state: COMPLETE_REGISTRATION, params: {
      registration_errors: encodeParams(refusal.registration_data_error[0]),
      // Sign-in by a link has no username and password to pass on.
      loginData: sent.username && encodeParams(sent),
      next, params, rememberMe, setupTouchId,
    } }
  }
  if (refusal.plan) return { state: PLAN_UNAPPROVED }
}
