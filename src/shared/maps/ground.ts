import type { LatLng, LatLngBoundsLiteral, Map as Ground } from 'leaflet'
import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import type { Position } from './staticMapAddress'

const { north, south, east, west } = OV_CONSTANTS.GMAP_RESTRICTION.latLngBounds
const METERS_IN_A_MILE = 1_609

/** Loads the map library, which only arrives with the first map. */
export async function fetchMaps() {
  const [maps] = await Promise.all([import('leaflet'), import('leaflet/dist/leaflet.css')])
  return maps
}
type Maps = Awaited<ReturnType<typeof fetchMaps>>

export function createGround({ map, tileLayer }: Maps, element: HTMLElement) {
  const ground = map(element, {
    attributionControl: false, zoomControl: false, zoomAnimation: false, minZoom: 2, maxZoom: 18,
    maxBounds: [[south, west], [north, east]], maxBoundsViscosity: 1,
  })
  tileLayer(configConstant.MAP_TILES_URL).addTo(ground)
  return ground
}

/** The closest zoom at which a place `miles` away still shows. */
export const zoomFor = (miles: number) => Math.min(Math.max(16 - Math.log2(miles * 1.6 * 2), 1.5), 15)

/** Bounds with `here` in the middle, at most `miles` to each side: one far place doesn't zoom the map out. */
function boundsAround(here: LatLng, points: LatLng[], miles: number) {
  const { lat: south, lng: west } = here.toBounds(2 * miles * METERS_IN_A_MILE).getSouthWest()
  const farthest = (axis: 'lat' | 'lng') => Math.max(...points.map((one) => Math.abs(one[axis] - here[axis])))
  const [height, width] = [Math.min(here.lat - south, farthest('lat')), Math.min(here.lng - west, farthest('lng'))]
  return [[here.lat - height, here.lng - width], [here.lat + height, here.lng + width]] satisfies LatLngBoundsLiteral
}

/**
 * Fits the map to all places and to `here`, from where distances count. With a
 * `reach` in miles, `here` is in the middle, and places farther away don't count.
 */
export function fit({ latLng, latLngBounds, point }: Maps, ground: Ground, places: Position[], here?: Position, reach?: number) {
  const points = (here ? [here, ...places] : places).map(({ latitude, longitude }) => latLng(latitude, longitude))
  const [first] = points
  if (!first) return ground.fitWorld()
  const miles = here && reach
  const bounds = latLngBounds(miles ? boundsAround(first, points, miles) : points)
  const farthest = miles || Math.max(...points.map((one) => one.distanceTo(first))) / METERS_IN_A_MILE
  const roomForPins = point(64, 128)
  return ground.setView(bounds.getCenter(),
    Math.floor(Math.min(zoomFor(farthest), ground.getBoundsZoom(bounds, false, roomForPins))))
}
