/*
 * Builds the content of the wallet's introduction from two facts: whether the member has cards,
 * and whether they may change the wallet. The texts and buttons are chosen once, when the dialog
 * is created. How it ends is the message to the opener, which goes on to the form for a new card
 * after a close and does nothing after a dismissal.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent } from '@/shared/user_interaction/explainerContent'

const HEADING = 'Introducing Your Digital Wallet'

/** Introduces the wallet. Closes if the member wants to add a card, otherwise is dismissed. */
export function DigitalWalletExplainerModalCtrl(
  _: Services, { hasCards, modalInstance }: { hasCards: boolean, modalInstance: ModalInstance },
) {
  // The untranslated text goes along for tracking, so events carry the same name in whatever
  // language the button is shown.
  const button = (text: string, onClick: () => void) => ({ text: translate(text), mixpanelText: text, onClick })
  const leave = (text: string) => ({ dismissButton: button(text, () => modalInstance.dismiss()) })
  const atHand = translate('Your health-related cards are now available at your fingertips, any time.')

  function paragraphs() {
    if (!hasCards) {
      return [atHand, translate('To get started, simply take a picture of your insurance, dental, vision, COVID-19 vaccine, or any other cards. From there, you can view, share, or email them as needed.')]
    }
    return THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.CLIENT_SLUGS.PENDRA
      ? [translate('Your Pendra membership card is now available at your fingertips for you to view, share, or email any time.')]
      : [atHand, translate('You’ll find your insurance card loaded and waiting for you. View, share, or email it. If you have dental, vision, or any other cards, add those as well!')]
  }
  function buttons() {
    // Members with cards get one button that dismisses. Without cards, those who may change the
    // wallet can choose between adding a card and "Not Now", and the others again get a single
    // dismissing button.
    if (hasCards) return leave('View My Digital Wallet')
    return mayChange('digitalWallet')
      ? { closeButton: button('Add a Card', () => modalInstance.close()), ...leave('Not Now') } : leave('Let\'s get started!')
  }

  // The cross dismisses as well, so it never leads to the form.
  const content: ExplainerContent<{ paragraphs: string[] }> = {
    heading: { text: translate(HEADING), mixpanelText: HEADING, image: OV_CONSTANTS.images.digitalWalletExplainer },
    body: { paragraphs: paragraphs() }, ...buttons(), onCrossClick: () => modalInstance.dismiss(),
  }
  return { content }
}
