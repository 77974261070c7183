import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { numberOf } from '@/core/texts/numberOf'
import { buildingMaps, inTime } from './buildingMaps'
import type { MeasuredPlace, Place } from './placeRecords'

const { GEOLOCATION_TIMEOUT, GOZIO: { ADDRESS_FIELDS }, LAT_LONG_DECIMAL_PLACES, NAVIGATION_PERMISSION_GRANTED } = OV_CONSTANTS
/** Distances below this many feet show in feet, others in miles. */
const NEAR = 500
const UNKNOWN = { distance: -1, weightedDistance: -1 }
/** Parallel distance requests to the phone: a list may have 2000 places. */
const AT_ONCE = 20

/** The member's position and campus, as far as known. The keys are those of `PlaceQuery`. */
export interface Whereabouts { latitude?: number, longitude?: number, onsite_id?: string }

const rounded = (degrees: number) => Number(degrees.toFixed(LAT_LONG_DECIMAL_PLACES))

/** The member left the location prompt unanswered, so later calls don't wait for it. */
let wasIgnored = false

export const devicePosition = () => new Promise<Pick<Whereabouts, 'latitude' | 'longitude'>>((resolve) => {
  const isHopeless = wasIgnored && Orvia.rootScope.locationPermission !== NAVIGATION_PERMISSION_GRANTED
  const patience = setTimeout(() => {
    wasIgnored = true
    resolve({})
  }, isHopeless ? 0 : GEOLOCATION_TIMEOUT)
  function know(position: Pick<Whereabouts, 'latitude' | 'longitude'> = {}) {
    clearTimeout(patience)
    resolve(position)
  }
  Orvia.services.locationFactory.getLocation(
    ({ coords }) => know({ latitude: rounded(coords.latitude), longitude: rounded(coords.longitude) }), () => know(), () => know())
})

export async function whereabouts(): Promise<Whereabouts> {
  const maps = await buildingMaps()
  const [site, position] = await Promise.all([inTime(maps?.getLocation()).catch(() => undefined), devicePosition()])
  return { ...position, ...site?.isOnSite && { onsite_id: site.placeId } }
}

/** Adds the distances that the phone measures on a campus. */
export async function measured(places: Place[], { latitude, onsite_id }: Whereabouts, isHere: () => boolean): Promise<MeasuredPlace[]> {
  const maps = latitude !== undefined && onsite_id ? await buildingMaps() : undefined
  if (!maps) return places
  async function measure(place: Place): Promise<MeasuredPlace> {
    const { distance, weightedDistance } = await inTime(maps!.getDistance({ placeId: place.place_id })).catch(() => undefined) ?? UNKNOWN
    const feet = numberOf(distance) ?? UNKNOWN.distance
    return feet !== UNKNOWN.distance && feet < NEAR ? { ...place, distanceInFeet: weightedDistance, feet: feet.toFixed(2) } : place
  }
  const all: MeasuredPlace[] = []
  while (all.length < places.length && isHere()) {
    all.push(...await Promise.all(places.slice(all.length, all.length + AT_ONCE).map(measure)))
  }
  return all
}

/** 0 miles count as known. */
export const hasMiles = (distance: Place['distance']) => String(distance ?? '') !== ''

/** The address as text, its fields in the client's order. `write` can change the text of each field. */
export const placeAddress = (place: object, write = (text: string, _field: string) => text): string => ADDRESS_FIELDS
  .flatMap((field) => {
    const text = (place as Record<string, string | null | undefined>)[field]
    return text ? write(text, field) : []
  })
  .join(', ')

/** Unwraps redirect links, which hold the real address in `?url=`. */
export function realAddress(address = '') {
  const [, wrapped] = address.split('?url=')
  if (!wrapped) return address
  try { return decodeURIComponent(wrapped) } catch { return wrapped }
}
