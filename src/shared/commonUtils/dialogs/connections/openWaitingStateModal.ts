/*
 * Opens the waiting dialog with the caller's texts and two ways out, to the list of doctors or to
 * the dashboard. Both ways share one handler factory, and the caller's properties go with each
 * event tracked here.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'

export interface WaitingState {
  heading: string | Markup
  text: string | Markup
  authorizeAnother(): void
  goToMainMenu(): void
}

/** Says that records are on their way and nothing is left to do. */
export function openWaitingStateModal(
  heading: string | Markup, text: string | Markup, openedEvent = '', eventProperties: Record<string, unknown> = {},
): void {
  const { mixPanelService, modalService } = Orvia.services
  // `button` is the untranslated label for the event name, while `page` is the target. The dialog
  // is dismissed before the app leaves for that page.
  const leave = (page: 'dashboard' | 'doctors_list', button: string) => () => {
    mixPanelService.trackEvent(`MRC - Sit Back Modal - ${button} clicked`, eventProperties)
    modal.dismiss()
    void leaveFor(page)
  }
  const modal = modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.waitingStateModal,
    resolve: {
      heading, text,
      authorizeAnother: leave('doctors_list', 'Authorize Another Connection'),
      goToMainMenu: leave('dashboard', 'Main Menu'),
    },
  })
  // Without an `openedEvent` the opening isn't tracked, but clicks still are.
  if (openedEvent) mixPanelService.trackEvent(openedEvent, eventProperties)
}
