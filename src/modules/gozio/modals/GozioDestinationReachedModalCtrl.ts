import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { WayfindingError } from '@/core/native/bridge'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'
import type { PlaceDetail } from '@/modules/my_doctors/placeDetail'
import type { ModalInstance } from '@/shared/modal/modalService'
import { buildingMaps } from '../buildingMaps'
import { isOnSiteOf } from '../location_detail/directions'

interface Given {
  locationDetail: PlaceDetail
  directionService: { getDirection(): void }
  modalInstance: ModalInstance
}

/** Receives members who have followed the way here. */
export function GozioDestinationReachedModalCtrl(services: Services, { directionService, locationDetail: place, modalInstance }: Given) {
  const { commonUtils, gozioLocationService, gozioMapService, placeService } = services
  const vm = reactive({
    isLoading: true,
    image: place.media?.[0]?.image ?? OV_CONSTANTS.images.buildings,
    message: '', button: '',
    siteId: undefined as string | undefined,
    isInParkingArea: false,
    hasSpot: !!gozioLocationService.getCurrentLocationData().parkingSpot,
    saveParking,
    goOn() {
      modalInstance.close()
      directionService.getDirection()
    },
    close: () => modalInstance.close(),
  })

  async function look() {
    try {
      const here = await (await buildingMaps())?.getLocation()
      const isThere = !!here?.isOnSite && isOnSiteOf(place, here.placeId)
      vm.siteId = isThere ? here.placeId : undefined
      vm.isInParkingArea = isThere && here.isInParkingArea
      vm.message = isThere
        ? translate('Welcome to [[name]], let us take you the rest of the way using our indoor map.', { name: place.name })
        : translate('You\'re not quite there yet, but when you reach your destination, we can help you navigate using our indoor map')
      vm.button = translate(isThere ? 'Go to Indoor Map' : 'Remind Me Again')
      vm.isLoading = false
    } catch (error) {
      commonUtils.openErrorModal(false, false, false, (error as WayfindingError).error)
      modalInstance.close()
    }
  }

  async function saveParking() {
    try {
      await gozioMapService.startGozioAppWithSaveParking(await placeService.getIndoorMapDetails(vm.siteId!))
    } catch (error) {
      const { status } = error as ApiError
      commonUtils.openErrorModal(!status, !!status, false, undefined, false, status)
    }
  }

  Orvia.listen('gozioLocationUpdated', ({ parkingSpot }) => { vm.hasSpot = !!parkingSpot })
  void look()
  return vm
}
export type GozioDestinationReachedModalCtrl = ReturnType<typeof GozioDestinationReachedModalCtrl>
