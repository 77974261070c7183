import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import type { Markup } from '@/core/texts/markup'

export interface WaitingState {
  heading: string | Markup
  text: string | Markup
  authorizeAnother(): void
  goToMainMenu(): void
}

/** Nothing is left for the member to do: records are on their way. */
export function openWaitingStateModal(
  heading: string | Markup, text: string | Markup, openedEvent = '', eventProperties: Record<string, unknown> = {},
): void {
  const { mixPanelService, modalService } = Orvia.services
  const leaveFor = (state: string, button: string) => () => {
    mixPanelService.trackEvent(`MRC - Sit Back Modal - ${button} clicked`, eventProperties)
    modal.dismiss()
    void router.stateService.go(state)
  }
  const modal = modalService.open<void>({
    templateUrl: OV_CONSTANTS.templateUrls.waitingStateModal, size: 'SIZE_414', windowClass: 'animate-bottom',
    resolve: {
      heading, text,
      authorizeAnother: leaveFor('doctors_list', 'Authorize Another Connection'),
      goToMainMenu: leaveFor('dashboard', 'Main Menu'),
    } satisfies WaitingState,
  })
  if (openedEvent) mixPanelService.trackEvent(openedEvent, eventProperties)
}
