/*
 * Opens an information pop-up that explains what a member ID is and where to find it, and names
 * the analytics event for closing it, with the caller's prefix directly in front.
 */
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

/** `prefix` is that of the analytics event. */
export function openMemberIdModal(prefix = '') {
  Orvia.services.commonUtils.genericInfoModal({
    heading: translate('Member ID'),
    paragraphs: [translate('Your Member ID is your unique identifier for your insurance plan. You can find it on the front of your insurance card. You’ll probably need it when you seek care, pay healthcare bills, or call customer service.')],
    crossMixpanelEvent: `${prefix}Onboarding - Add Health Insurance Plan - Member ID - Clicked x`,
  })
}
