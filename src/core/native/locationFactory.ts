import type { InfoModalContent } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import type { ModalInstance } from '@/shared/modal/modalService'
import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { translate } from '../texts/texts'

const { GEOLOCATION_DENIED_ERROR_CODE, GEOLOCATION_TIMEOUT, NAVIGATION_PERMISSION_DENIED } = OV_CONSTANTS

/** What members were looking for when location services were off, as their screens name it. */
const SERVICES_OFF: Record<string, string> = {
  doctors: 'To find [[dataNameVar]] near you, please turn on Location Services for your device.',
  doctores: 'To find [[dataNameVar]] near you, please turn on Location Services for your device.',
  zipcode: 'Please turn on Location Services for your device so we can find providers near you.',
  'código postal': 'Please turn on Location Services for your device so we can find providers near you.',
  'current location': 'Please turn on Location Services for your device to get [[dataNameVar]].',
}

/** Where the member is. Screens note a refusal in `locationPermission`; it holds until the page is loaded anew. */
export class LocationFactory {
  constructor(private services: Services) {}

  getLocation(
    onSuccess: PositionCallback, onError?: (error: Pick<GeolocationPositionError, 'code'>) => void,
    onUnsupported?: () => void, options: PositionOptions = {},
  ) {
    if (Orvia.rootScope.locationPermission === NAVIGATION_PERMISSION_DENIED) {
      return onError?.({ code: GEOLOCATION_DENIED_ERROR_CODE })
    }
    const geolocation = window.OrviaShell?.geolocation ?? navigator.geolocation as Geolocation | undefined
    if (!geolocation) return onUnsupported?.()
    geolocation.getCurrentPosition(onSuccess, onError, {
      timeout: GEOLOCATION_TIMEOUT, enableHighAccuracy: true, ...options,
    })
  }

  /** Until a screen knows better it counts as denied. */
  checkForLocationPermission = async () => Orvia.rootScope.locationPermission ?? NAVIGATION_PERMISSION_DENIED

  openLocationServicesTurnedOffModal(onClose: () => void, dataName: string) {
    const text = SERVICES_OFF[dataName]
    const modal: ModalInstance = this.services.modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.genericInfoModal, size: 'SIZE_414', windowClass: 'animate-bottom',
      backdrop: 'static',
      resolve: {
        hideClose: true,
        icon: 'icon-location-locationmarker',
        heading: text && translate(text, { dataNameVar: dataName }),
        buttons: [{ id: 'close-modal', text: translate('OK'), onClick: () => modal.close() }],
      } satisfies InfoModalContent,
    })
    modal.result.then(onClose, () => {})
  }
}

declare module '../orvia' {
  interface Services { locationFactory: LocationFactory }
  interface RootScope { locationPermission?: string | null }
}
Orvia.service('locationFactory', (services) => new LocationFactory(services))
