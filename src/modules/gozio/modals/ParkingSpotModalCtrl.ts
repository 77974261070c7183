/*
 * Shows what members can do about their parking spot where they are now. Polling starts with the
 * dialog, each location event replaces `vm.now`, and the list of ways is computed from it anew.
 * Ways that need a map first fetch the details of a place through `withMap`; the others clear the
 * spot or leave for the photo page. Polling ends with the dialog's scope, or earlier when a map
 * takes over.
 */
import { computed, onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import type { LocationUpdate } from '../gozioLocationService'
import type { IndoorMapDetails } from '../placeRecords'

interface Given { mixPanelEventParent?: string, modalInstance: ModalInstance }
interface ParkingWay { text: string, act(): unknown }

export function ParkingSpotModalCtrl(services: Services, { mixPanelEventParent, modalInstance }: Given) {
  const { commonUtils, gozioLocationService, gozioMapService, mixPanelService, placeService } = services
  const failure = () => translate('Something went wrong. Please try again in a moment.')

  // The computed values read `vm` itself, which works because they run only once it exists. Their
  // return types are written out because TypeScript can't infer a type that refers to itself.
  const vm = reactive({
    now: gozioLocationService.getCurrentLocationData(),
    /** Until the first look-up ends, the dialog doesn't say that there is no spot. */
    isLooking: true,
    askingForMap: sending(failure, { isQuestion: true }),
    clearing: sending(failure),
    isBusy: computed((): boolean => vm.askingForMap.isSending || vm.clearing.isSending),
    ways: computed((): ParkingWay[] => waysOf(vm.now)),
    // Tracks only if the opener gave a parent name and the button a label; a plain `close()`
    // leaves no event.
    close(label = '') {
      if (mixPanelEventParent && label) mixPanelService.trackEvent(mixPanelEventParent + label)
      modalInstance.close()
    },
  })

  // On the parking area of a campus with nothing saved, this offers to save the location and to
  // take a photo. Away from it, with a place and a photo saved, it offers to navigate, to clear
  // and to view the photo.
  function waysOf({ hospitalId, isInParkingArea, parkingSpot }: LocationUpdate): ParkingWay[] {
    const isAtParking = !!hospitalId && isInParkingArea
    const hasPlace = !!parkingSpot?.placeId
    // All rows are built each time, but `act` runs only for those offered. The `!` on `hospitalId`
    // and `parkingSpot` therefore rely on the condition in the same row.
    const ways: [isOffered: boolean, text: string, act: () => unknown][] = [
      [isAtParking && !hasPlace, 'Save Parking Spot Location', () => withMap(hospitalId!, (details) => {
        gozioLocationService.stopLocationPolling()
        void gozioMapService.startGozioAppWithSaveParking(details)
      })],
      [hasPlace, 'Navigate to Parking Spot', () => withMap(parkingSpot!.placeId!, (details) => {
        // On a campus the indoor map leads to the car. Elsewhere the maps dialog gets the first
        // coordinates of the parking place, and if it has none, the failure is shown as if the
        // request had failed.
        if (hospitalId) {
          gozioLocationService.stopLocationPolling()
          return void gozioMapService.startNavigationToParking(parkingSpot!, details)
        }
        const [place] = details.locations
        if (place) void commonUtils.openMapsModal(place.latitude, place.longitude)
        else vm.askingForMap.failure = failure()
      })],
      [hasPlace, 'Clear Saved Parking Spot', () => vm.clearing.send(() => gozioLocationService.deleteParking())],
      [isAtParking && !parkingSpot?.image, 'Save Parking Spot Photo', () => openPhoto({ hospitalId, camera: true })],
      [!!parkingSpot?.image, 'View Saved Parking Photo', () => openPhoto({ hospitalId })],
    ]
    return ways.filter(([isOffered]) => isOffered).map(([, text, act]) => ({ text, act }))
  }

  // `use` runs only if the details arrive while the dialog is still open. Otherwise the failure
  // appears in `askingForMap`, or nothing happens.
  const withMap = (placeId: string, use: (details: IndoorMapDetails) => void) =>
    vm.askingForMap.send(() => placeService.getIndoorMapDetails(placeId), use)

  // `hospitalId` may be null here, as a saved photo can be viewed away from the campus.
  function openPhoto(to: { hospitalId: string | null, camera?: boolean }) {
    modalInstance.close()
    void openPage(OV_CONSTANTS.APP_ROUTES.GOZIO.VIEW_PARKING_IMAGE, to)
  }

  void gozioLocationService.startLocationPolling().then(() => { vm.isLooking = false })
  // Covers every way of closing, so that the phone isn't asked for its location on behalf of a
  // dialog that is gone.
  onScopeDispose(() => gozioLocationService.stopLocationPolling())
  Orvia.listen('gozioLocationUpdated', (now) => { vm.now = now })
  return vm
}
export type ParkingSpotModalCtrl = ReturnType<typeof ParkingSpotModalCtrl>
