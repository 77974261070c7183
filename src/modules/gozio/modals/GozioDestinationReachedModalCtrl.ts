/*
 * Asks the phone where the member is as soon as the dialog opens, and builds message and button
 * from the answer. A `siteId` in that answer is what makes saving a parking spot possible:
 * `saveParking` takes it, fetches the details of the campus and hands them to the map service.
 * Whether a spot exists already is read once at the start and then kept up to date by the location
 * event.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { whileHere } from '@/core/whileHere'
import { buildingMaps, tellFailure } from '../buildingMaps'
import type { ParkingSpot } from '../gozioLocationService'
import { isOnSiteOf } from '../location_detail/directions'
import type { PlaceDetail } from '../placeDetail'

interface Given {
  locationDetail: PlaceDetail
  directionService: { getDirection(): void }
  modalInstance: ModalInstance
}

/** Clearing a photo leaves an empty record, which doesn't count as a parking spot. */
const isSaved = (spot: ParkingSpot | null) => !!(spot?.placeId || spot?.image)

/** For members who follow the arrival reminder: offers the indoor map on the campus, another reminder elsewhere. */
export function GozioDestinationReachedModalCtrl(services: Services, { directionService, locationDetail: place, modalInstance }: Given) {
  const { gozioLocationService, gozioMapService, placeService } = services
  const ifOpen = whileHere()
  const vm = reactive({
    image: place.media?.[0]?.image ?? OV_CONSTANTS.images.buildings,
    here: loading(() => ifOpen(look()).catch((error) => {
      // Without a location there is nothing to offer, so the failure is told outside the dialog,
      // which closes.
      tellFailure(error)
      modalInstance.close()
    })),
    hasSpot: isSaved(gozioLocationService.getCurrentLocationData().parkingSpot),
    saving: sending(() => translate('Something went wrong. Please try again in a moment.'), { isQuestion: true }),
    // Two steps: the details are fetched first, and the map opens with them only if that succeeds.
    // As `isQuestion` marks the request as mere asking, the dialog may be closed meanwhile, and
    // then no map opens.
    saveParking: (siteId: string) =>
      vm.saving.send(() => placeService.getIndoorMapDetails(siteId), gozioMapService.startGozioAppWithSaveParking),
    // Closes first, so that whatever `getDirection` opens doesn't have this dialog in its way.
    goOn() {
      modalInstance.close()
      directionService.getDirection()
    },
    close: () => modalInstance.close(),
  })

  /** Whether the member is on the campus: then with its `siteId`, to save a parking spot. */
  async function look() {
    // `buildingMaps` may yield nothing. `here` is then undefined, which counts as not being there
    // yet.
    const here = await (await buildingMaps())?.getLocation()
    // Being on some campus isn't enough: a member at 'bayside' whose destination belongs to
    // 'lakeview' gets the reminder, too.
    if (!here?.isOnSite || !isOnSiteOf(place, here.placeId)) {
      return {
        message: translate('You\'re not quite there yet, but when you reach your destination, we can help you navigate using our indoor map'),
        button: translate('Remind Me Again'),
      }
    }
    return {
      message: translate('Welcome to [[name]], let us take you the rest of the way using our indoor map.', { name: place.name }),
      button: translate('Go to Indoor Map'), siteId: here.placeId, isInParkingArea: here.isInParkingArea,
    }
  }

  // Keeps `hasSpot` right when a spot is saved or cleared while the dialog is open.
  Orvia.listen('gozioLocationUpdated', ({ parkingSpot }) => { vm.hasSpot = isSaved(parkingSpot) })
  return vm
}
export type GozioDestinationReachedModalCtrl = ReturnType<typeof GozioDestinationReachedModalCtrl>
