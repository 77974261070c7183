import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { postalAddress } from '@/shared/commonUtils/text/postalAddress'
import { devicePosition, positionOf } from '@/shared/filters/location/searchPosition'
import type { Position } from '@/shared/maps/staticMapAddress'
import type { PharmacyLocationFilter } from '../modals/FilterPharmaciesModalCtrl'

const { CITY_STATE_ID, HOME_ADDRESS_ID, MY_LOCATION_ID, ZIPCODE_ID } = OV_CONSTANTS.LOCATION_CONSTANTS

/** The filter with the position of its place. The platform knows the home address and ZIP codes itself. */
export async function located(services: Services, filter: PharmacyLocationFilter): Promise<PharmacyLocationFilter> {
  const { locationSelect } = filter
  if (locationSelect?.id === MY_LOCATION_ID) return { ...filter, ...await devicePosition(services, true) }
  if (locationSelect?.id === HOME_ADDRESS_ID) return { ...filter, latitude: undefined, longitude: undefined }
  if (locationSelect?.id !== CITY_STATE_ID) return filter
  // An unknown city clears the position of the last search.
  const position = await positionOf(services, filter).catch(() => undefined)
  return { ...filter, latitude: position?.latitude, longitude: position?.longitude }
}

/** Where the member's own pin stands on the map. */
export async function searchedFrom(services: Services, filter: PharmacyLocationFilter): Promise<Position | undefined> {
  const { latitude, locationSelect, longitude } = filter
  if (locationSelect?.id === ZIPCODE_ID) return positionOf(services, filter)
  if (latitude !== undefined && longitude !== undefined) return { latitude, longitude }
  if (locationSelect?.id !== HOME_ADDRESS_ID) return undefined
  const address = postalAddress(await services.profileService.getProfile())
  return address ? services.googleMapsService.geocode(address) : undefined
}
