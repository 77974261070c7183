/*
 * Offers help with creating an account, by live chat or by email, and builds the mail links for
 * that.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

const EVENT = 'Need help? Contact support - Clicked on'

/**
 * The query is appended as it is, so it must bring its own question mark and be encoded already.
 * The address is read at each call, and the constant steps in only for null or undefined.
 */
export const mailTo = (query = '') => `mailto:${Orvia.rootScope.supportEmail ?? OV_CONSTANTS.SUPPORT_EMAIL}${query}`

export function openContactSupportModal() {
  const { commonUtils, loginFactory } = Orvia.services
  const chat = {
    id: 'start-chat', class: 'orvia-btns__primary', text: translate('Start chat'),
    mixPanelEvent: `${EVENT} Start Chat`, onClick: () => loginFactory.liveChat(),
  }
  // With live chat disabled the spread adds nothing, and email is the one button left.
  commonUtils.genericInfoModal({
    image: OV_CONSTANTS.images.supportChat, removeImgBg: true,
    heading: translate('Need help? Contact support.'),
    paragraphs: [translate('We’re happy to help you create an account.')],
    crossMixpanelEvent: `${EVENT} X`,
    buttons: [
      ...Orvia.rootScope.liveChatDisabled ? [] : [chat],
      {
        id: 'send-email', class: 'orvia-btns__secondary', text: translate('Send email'),
        mixPanelEvent: `${EVENT} Send email`, onClick: () => { location.href = mailTo() },
      },
    ],
  })
}
