import { OV_CONSTANTS } from '@/core/constants'
import { latestTarget } from '@/core/guard/wantedPage'
import type { Services } from '@/core/orvia'
import type { Position } from '../../maps/staticMapAddress'
import type { LocationSelection } from './locationSelection'

const {
  GEOLOCATION_TURNED_OFF_ERROR_CODE, LAT_LONG_DECIMAL_PLACES, LOCATION_CONSTANTS: { CITY_STATE_ID, ZIPCODE_ID },
} = OV_CONSTANTS

const rounded = (degrees: number) => Number(degrees.toFixed(LAT_LONG_DECIMAL_PLACES))
/** Rounds a position to as many decimals as the platform takes. */
export const roughly = ({ latitude, longitude }: Position): Position => ({ latitude: rounded(latitude), longitude: rounded(longitude) })

/**
 * The device's position; rejects with an error code. With `tellsIfOff`, a notice says
 * when location services are off. Once that is closed, the position is requested again.
 */
export const devicePosition = (services: Services, tellsIfOff: boolean) => new Promise<Position>((found, failed) => {
  const { locationFactory } = services
  const page = latestTarget
  locationFactory.getLocation(({ coords }) => found(roughly(coords)), (error) => {
    if (!tellsIfOff || error.code !== GEOLOCATION_TURNED_OFF_ERROR_CODE || latestTarget !== page) failed(error)
    else locationFactory.openLocationServicesTurnedOffModal(() => devicePosition(services, false).then(found, failed), 'doctors')
  }, () => failed({ code: 0 }))
})

/** The typed city or zip code to search around; nothing for other kinds of place. */
export function typedPlace({ city, locationSelect, state, zipcode }: LocationSelection): string | undefined {
  if (locationSelect?.id === CITY_STATE_ID) return [city, state?.displayText].filter(Boolean).join(', ')
  if (locationSelect?.id === ZIPCODE_ID) return zipcode
}
/** Whether a city was looked up and not found. */
export const isUnknownCity = ({ latitude, locationSelect }: LocationSelection & { latitude?: number | null }) =>
  locationSelect?.id === CITY_STATE_ID && latitude == null
/** Position of a typed place; nothing if it isn't found. */
export async function positionOf({ googleMapsService }: Services, place: LocationSelection): Promise<Position | undefined> {
  const text = typedPlace(place)
  if (text) return googleMapsService.geocode(place.locationSelect!.id === ZIPCODE_ID ? `${text},US` : text)
}
