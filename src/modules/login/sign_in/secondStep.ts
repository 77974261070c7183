import { OV_CONSTANTS } from '@/core/constants/first'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { LoginResponse } from '../loginResponse'

const { AUTH_TYPE, TWILIO_NUMBER, TWILIO_STATUS_MAPPING, templateUrls } = OV_CONSTANTS
const { DND_FROM_PROVIDER, UNSUBSCRIBE_FROM_TWILIO } = TWILIO_STATUS_MAPPING

/** Text messages don't reach the member: the carrier holds them back, or the member once asked for none. */
export interface CarrierNotice { isProviderDND: boolean, twillioNumber: string, sendText(): void, closeModal(): void }

/** What the next screen has to know of the sign-in that led to it. */
export interface SignInContext { next?: unknown, params?: unknown, rememberMe: boolean, setupTouchId: boolean }

/** Returns whether the member confirms that text messages are allowed now. */
function askAboutCarrier(isProviderDND: boolean): Promise<boolean> {
  const modal = Orvia.services.modalService.open({
    templateUrl: templateUrls.loginCarrierModal,
    resolve: {
      isProviderDND, twillioNumber: TWILIO_NUMBER, sendText: () => modal.close(), closeModal: () => modal.dismiss(),
    },
  })
  return modal.result.then(() => true, () => false)
}

/**
 * The password was right, and now a code is asked for. Returns "again" if the same
 * sign-in has to be sent once more: only then does the platform send the text message.
 */
export async function startSecondStep(
  answer: LoginResponse, { next, params, rememberMe, setupTouchId }: SignInContext,
): Promise<'left' | 'again' | 'cancelled'> {
  const { sms_status, two_factor_auth_type, uid, validation_token, session_index } = answer
  const isBlocked = sms_status === DND_FROM_PROVIDER
  if (isBlocked || sms_status === UNSUBSCRIBE_FROM_TWILIO) {
    if (!await askAboutCarrier(isBlocked)) return 'cancelled'
    if (!isBlocked) return 'again'
  }
  const isText = isBlocked || two_factor_auth_type === AUTH_TYPE.AUTH_CHOICE
  void leaveFor('two_step_login', {
    uid, token: validation_token, authType: isText ? AUTH_TYPE.SMS : AUTH_TYPE.GOOGLE, sessionIndex: session_index,
    next, params, rememberMe, setupTouchId,
  })
  return 'left'
}
