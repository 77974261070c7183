/*
 * Opens the dialogs for failed requests, lost connections, throttling and rejected codes, each by
 * name and without causing the failure itself.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

/**
 * Taken on import, so the services have to be set up earlier.
 */
const { commonUtils } = Orvia.services
const { images } = OV_CONSTANTS

/**
 * Flags and arguments pick the variant: `openErrorModal(true)` is the one without a connection,
 * and `throttleModal('timer')` the one with a timer. `translate` runs at each opening, not on
 * import, because it stands inside the functions.
 */
export default {
  'Open API failure modal': () => commonUtils.openApiFailureModal(true),
  'Unexpected failure': () => commonUtils.openErrorModal(false, true),
  'Without a connection': () => commonUtils.openErrorModal(true),
  'No connection': () => commonUtils.openNoConnectionModal(),
  'Try again': () => commonUtils.openRetryModal(),
  'Close-able Modal': () => commonUtils.throttleModal(),
  'Non Close-able modal with timer': () => commonUtils.throttleModal('timer'),
  'Guests are people': () => commonUtils.openCaptchaModal(),
  'Information Verification Error': () => commonUtils.genericInfoModal({
    heading: translate('We couldn’t verify your information.'), image: images.smallAlertIcon,
    buttons: [{ text: translate('Try again') }],
  }),
  'Code Already Used': () => commonUtils.genericInfoModal({
    heading: translate('Code/email has already been used.'), image: images.smallAlertIcon,
    buttons: [
      { text: translate('Log in') }, { text: translate('Submit vaccine request'), class: 'orvia-btns__secondary' },
    ],
  }),
  'Code Expired': () => commonUtils.genericInfoModal({
    heading: translate('Code has expired.'), image: images.smallAlertIcon,
    buttons: [{ text: translate('Get a new code') }],
  }),
}
