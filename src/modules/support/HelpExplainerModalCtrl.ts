/*
 * Builds the fixed content of a help dialog: a heading, three paragraphs and a button. Both ways
 * out go through the `modalInstance` that is passed in, but they end differently: the button
 * closes the dialog and the cross dismisses it.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent } from '@/shared/user_interaction/explainerContent'

export function HelpExplainerModalCtrl(_: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  // The edition changes only the first paragraph, which speaks of medical needs in one case and of
  // claims and billing in the other.
  const isPendra = THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.CLIENT_SLUGS.PENDRA
  // `text` is translated while `mixpanelText` repeats the English words, so the names in analytics
  // don't vary with the member's language.
  const content: ExplainerContent<{ paragraphs: string[] }> = {
    heading: {
      text: translate('We\'re Always Here to Help.'), mixpanelText: 'We\'re Always Here to Help.', image: OV_CONSTANTS.images.help,
    },
    body: {
      paragraphs: [
        translate(isPendra
          ? 'Our job is to make healthcare as easy as possible for you. We can help you schedule appointments, find a doctor, review medical needs, and more. And of course we’re here to assist with your app if needed.'
          : 'Our job is to make healthcare as easy as possible for you. We can help you schedule appointments, find a doctor, review claims and billing, and more. And of course we’re here to assist with your app if needed.'),
        translate('Simply start a chat, send an email, or let us know a good time to call.'),
        translate('You can also check out the Knowledge Center for FAQs and tutorials.'),
      ],
    },
    closeButton: { text: translate('Got It'), mixpanelText: 'Got It', onClick: () => modalInstance.close() },
    onCrossClick: () => modalInstance.dismiss(),
  }
  return { content }
}
