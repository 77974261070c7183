/*
 * Maps names to functions that open the dialogs around signing in and onboarding. The simple
 * notices are put together from a heading, an image and a button through genericInfoModal, while
 * the onboarding steps open their own templates through openSample. Entries that need choices hand
 * them over as plain lists.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { openSample } from '../openSample'

const { commonUtils } = Orvia.services
const { images, NOTIFY_MODAL_TEXT_TYPES } = OV_CONSTANTS

/**
 * A key with an apostrophe may be written with a backslash, as in the entry about not having a
 * code. The backslash exists in the source text but not in the key itself, which is why callsIn
 * strips backslashes from the names it reads; otherwise the two would not match. That function
 * also relies on entries starting with a quoted name after exactly two spaces.
 */
export default {
  'Terms and conditions': () => commonUtils.showTermsAndConditions(),
  'Biometric sign-in on or off': () => commonUtils.openToggleTouchIdModal(true),
  'Terms of biometric sign-in': () => commonUtils.openTouchIdTermAndConditionModal(),
  'Biometric sign-in is on': () => commonUtils.openNotificationTouchIDModal(NOTIFY_MODAL_TEXT_TYPES.ENABLE),
  'Access Code': () => openSample('accessCodeModal', {}, { size: 'SIZE_414' }),
  'Check Email': () => commonUtils.genericInfoModal({
    heading: translate('Check your email.'), image: images.mail, buttons: [{ text: translate('Got it') }],
  }),
  'Don\'t have Code': () => commonUtils.genericInfoModal({
    heading: translate('Don’t have a code?'), image: images.mail,
    buttons: [{ text: translate('Submit vaccine request') }],
  }),
  'Onboarding Modal': () => openSample('onboardingGenericModal'),
  'Onboarding Explore Modal': () => openSample('onboardingExploreModal'),
  'Onboarding Medication Modal': () => openSample('onboardingMedicationModal'),
  'Onboarding Demand Services Modal': () => openSample('onboardingDemandServicesModal', {
    choices: ['Email', 'Phone Call', 'Text Message', 'App Notifications'],
  }, { size: 'SIZE_414' }),
  'Onboarding Communication Modal': () => openSample('onboardingCommunicationModal', {
    times: ['Morning', 'Afternoon', 'Evening', 'Night'],
    days: ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday'].map((day) => translate(day)),
  }),
  'Communication Prefrence Modal': () => openSample('communicationPreferenceModal', {}, {
    controller: 'CommunicationPreferenceCtrl',
  }),
}
