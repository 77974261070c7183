import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { postalAddress } from '@/shared/commonUtils/text/postalAddress'
import type { Position } from '@/shared/maps/staticMapAddress'
import type { PharmacyLocationFilter } from '../modals/FilterPharmaciesModalCtrl'

const { GEOLOCATION_TURNED_OFF_ERROR_CODE, LAT_LONG_DECIMAL_PLACES, LOCATION_CONSTANTS } = OV_CONSTANTS
const { CITY_STATE_ID, HOME_ADDRESS_ID, MY_LOCATION_ID, ZIPCODE_ID } = LOCATION_CONSTANTS

const rounded = (degrees: number) => Number(degrees.toFixed(LAT_LONG_DECIMAL_PLACES))

function devicePosition({ locationFactory }: Services): Promise<Position> {
  return new Promise((resolve, reject) => locationFactory.getLocation(
    ({ coords: { latitude, longitude } }) => resolve({ latitude: rounded(latitude), longitude: rounded(longitude) }),
    ({ code }) => {
      if (code === GEOLOCATION_TURNED_OFF_ERROR_CODE) locationFactory.openLocationServicesTurnedOffModal(reject, 'doctors')
      else reject(new Error('No position'))
    }, reject))
}

/** The filter with the position of its place. The platform knows the home address and ZIP codes itself. */
export async function located(services: Services, filter: PharmacyLocationFilter): Promise<PharmacyLocationFilter> {
  const { city, locationSelect, state } = filter
  if (locationSelect?.id === MY_LOCATION_ID) return { ...filter, ...await devicePosition(services) }
  if (locationSelect?.id === HOME_ADDRESS_ID) return { ...filter, latitude: undefined, longitude: undefined }
  if (locationSelect?.id !== CITY_STATE_ID) return filter
  // A city that nobody knows leaves no position, not even that of the last search.
  const position = await services.googleMapsService.geocode([city, state?.displayText].filter(Boolean).join(', '))
  return { ...filter, latitude: position?.latitude, longitude: position?.longitude }
}

/** Where the member's own pin stands on the map. */
export async function searchedFrom(
  { googleMapsService, profileService }: Services, { latitude, locationSelect, longitude, zipcode }: PharmacyLocationFilter,
): Promise<Position | undefined> {
  if (locationSelect?.id === ZIPCODE_ID) return zipcode ? googleMapsService.geocode(zipcode) : undefined
  if (latitude !== undefined && longitude !== undefined) return { latitude, longitude }
  if (locationSelect?.id !== HOME_ADDRESS_ID) return undefined
  const address = postalAddress(await profileService.getProfile())
  return address ? googleMapsService.geocode(address) : undefined
}
