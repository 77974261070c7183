import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { numberOf } from '@/core/texts/numberOf'
import { buildingMaps, inTime } from './buildingMaps'
import type { MeasuredPlace, Place } from './placeRecords'

const { GEOLOCATION_TIMEOUT, GOZIO: { ADDRESS_FIELDS }, LAT_LONG_DECIMAL_PLACES, NAVIGATION_PERMISSION_GRANTED } = OV_CONSTANTS
/** Farther away, miles say more. */
const NEAR = 500
const UNKNOWN = { distance: -1, weightedDistance: -1 }
/** Questions to the phone at a time: a list may have two thousand places. */
const AT_ONCE = 20

/** What is known of where the member is. The keys go into the search for places as they are. */
export interface Whereabouts { latitude?: number, longitude?: number, onsite_id?: string }

const rounded = (degrees: number) => Number(degrees.toFixed(LAT_LONG_DECIMAL_PLACES))

/** Members may leave the question for their position open: only the first place waits for the answer. */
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

/** On a campus the phone measures how far places really are. */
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

/** 0 miles are known, too. */
export const hasMiles = (distance: Place['distance']) => String(distance ?? '') !== ''

/** In the order in which the client writes addresses. */
export const placeAddress = (place: object, write = (text: string, _field: string) => text): string => ADDRESS_FIELDS
  .flatMap((field) => {
    const text = (place as Record<string, string | null | undefined>)[field]
    return text ? write(text, field) : []
  })
  .join(', ')

/** Some addresses lead through another page, which names the real one. */
export function realAddress(address = '') {
  const [, wrapped] = address.split('?url=')
  if (!wrapped) return address
  try { return decodeURIComponent(wrapped) } catch { return wrapped }
}
