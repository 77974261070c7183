/*
 * Turns a triage result and a set of words into an information dialog, shared by the COVID-19
 * dialogs. Its main button leaves the triage for the special care page, and an optional second one
 * cancels. Every event name begins with the text that the triage passes in.
 */
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { goToSpecialCare } from '../../care/goToSpecialCare'
import type { ProviderSearchQuery } from '../../care/providerSearchQuery'
import { openInfoModal } from '../general/genericInfoModal'
import type { InfoModalButton } from '../general/genericInfoModal'

/** What the triage questions hand over. */
export interface Triage {
  mainMenuKeysId: string
  closeProtocolModal?: () => void
  mixPanelParentText?: string
  query?: ProviderSearchQuery
}
interface Words {
  /** In English; it also names the events. */
  heading: string
  /**
   * Already translated by the caller, unlike `heading` and the button's `text`, which are
   * translated here.
   */
  paragraph: string | Markup
  /**
   * `event` is appended to the parent text as it stands, so it has to start with its own space.
   */
  button: { id: string, text: string, event: string }
  cancelEvent?: string
}

/** Says that the answers call for another kind of care than the one chosen. */
export function openSpecialCareModal(
  { mainMenuKeysId, closeProtocolModal, mixPanelParentText: parent = '', query }: Triage,
  { heading, paragraph, button, cancelEvent }: Words,
): void {
  const buttons: InfoModalButton[] = [{
    id: button.id, class: 'orvia-btns__primary', text: translate(button.text), mixpanel: parent + button.event,
    // Both dialogs are closed before the page changes, this one first and then the triage beneath
    // it. `modal` is assigned further down, before a click can come.
    onClick() {
      modal.close()
      closeProtocolModal?.()
      void goToSpecialCare(mainMenuKeysId, query)
    },
  }]
  if (cancelEvent) {
    buttons.push({
      id: 'cancel-urgentCare-modal', class: 'orvia-btns__secondary', text: translate('Cancel'),
      mixpanel: parent + cancelEvent, onClick: () => modal.close(),
    })
  }
  const modal: ModalInstance = openInfoModal({
    heading: translate(heading), paragraphs: [paragraph], buttons, crossMixpanelEvent: `${parent}clicked x`,
  })
  Orvia.services.mixPanelService.trackEvent(`${parent}${heading} opened`)
}
