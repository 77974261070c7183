/*
 * Opens the help dialog with today's time zone abbreviation and two actions for its template.
 * Starting a chat closes the dialog, going back dismisses it, and both event names begin with the
 * caller's prefix.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { getESTOrEDT } from '../../dates/getESTOrEDT'

export interface Assistance { timezoneAbbr: string, startChat(): void, back(): void }

/** Offers help with a connection: by chat, or by message outside business hours. */
export function openNeedAssistanceModal(mixPanelPrefix = ''): void {
  const { loginFactory, mixPanelService, modalService } = Orvia.services
  const event = `${mixPanelPrefix}Need Assistance? - Clicked `
  const modal = modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.needAssistanceModal,
    resolve: {
      timezoneAbbr: getESTOrEDT(new Date()),
      // Nothing is tracked here: the event name goes along to `liveChat`.
      startChat() {
        modal.close()
        loginFactory.liveChat(`${event}Start a Chat`)
      },
      back() {
        mixPanelService.trackEvent(`${event}Back`)
        modal.dismiss()
      },
    },
  })
}
