/*
 * Offers parking, valets and the shuttle, each behind a method that first tracks the click and
 * then opens its target: a modal, the list of places, or an outside address.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { openAddress } from '@/core/native/openAddress'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'

const { APIUrls: { externalEndPoints }, GROUPING_IDS, MODAL_SIZE, NAVIGATOR_MIXPANEL_TEXT, NAVIGATOR_SUB_MIXPANEL, templateUrls } = OV_CONSTANTS
/**
 * Ends with a separator because the action's name is appended to it. The parking modal receives it
 * as the start of its own event names.
 */
const EVENT = `${NAVIGATOR_MIXPANEL_TEXT} - ${NAVIGATOR_SUB_MIXPANEL.TRANSPORTATION} - `

/** Parking, valets and shuttles of the campuses. */
export function TransportationCtrl({ commonUtils, mixPanelService, modalService }: Services) {
  // Not awaited, so the page is ready while the check still runs.
  void commonUtils.checkBluetoothAndRaiseModal()
  return {
    title: commonUtils.getTranslatedTitle('transportation'),
    openParking() {
      mixPanelService.trackEvent(`${EVENT}Clicked Parking Spot`)
      modalService.open({
        templateUrl: templateUrls.gozioParkingModal, controller: 'ParkingSpotModalCtrl', size: MODAL_SIZE.SIZE_400,
        resolve: { mixPanelEventParent: EVENT },
      })
    },
    openValets() {
      mixPanelService.trackEvent(`${EVENT}Clicked Campus Valet`)
      // `displayText` becomes the list's title, while `textRaw` goes into its event names.
      void openPage('valet_list', { displayText: 'Valet', groupingId: GROUPING_IDS.Valet, textRaw: 'Valet' })
    },
    openShuttle() {
      mixPanelService.trackEvent(`${EVENT}Clicked Campus Shuttle`)
      mixPanelService.trackEvent(NAVIGATOR_MIXPANEL_TEXT, { type: 'Open Shuttle Page' })
      openAddress(externalEndPoints.shuttleTrackerUrl)
    },
  }
}
export type TransportationCtrl = ReturnType<typeof TransportationCtrl>
