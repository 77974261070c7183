/*
 * Sends a success message straight to the app's notifications, without the waiting list of
 * `toasterQueue.ts`.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

/**
 * The default heading is translated at each call, so it follows a change of language.
 */
export function showSuccessToast(body: string, heading = translate('Success!')): void {
  Orvia.rootScope.notification.next({ heading, body, type: OV_CONSTANTS.TOASTS_TYPES.success })
}
