import type { Map as Ground } from 'leaflet'
import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import type { Position } from './staticMapAddress'

const { north, south, east, west } = OV_CONSTANTS.GMAP_RESTRICTION.latLngBounds
const METERS_IN_A_MILE = 1_609

/** The library comes with the first map. */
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

/** How near the map may come when the farthest place lies so many miles away. */
export const zoomFor = (miles: number) => Math.min(Math.max(16 - Math.log2(miles * 1.6 * 2), 1.5), 15)

/** Shows all places, and from where their distances are counted. */
export function fit({ latLng, latLngBounds, point }: Maps, ground: Ground, places: Position[], here?: Position) {
  const points = (here ? [here, ...places] : places).map(({ latitude, longitude }) => latLng(latitude, longitude))
  if (!points.length) return ground.fitWorld()
  const bounds = latLngBounds(points)
  const farthest = Math.max(...points.map((one) => one.distanceTo(points[0]!))) / METERS_IN_A_MILE
  const roomForPins = point(64, 128)
  return ground.setView(bounds.getCenter(),
    Math.floor(Math.min(zoomFor(farthest), ground.getBoundsZoom(bounds, false, roomForPins))))
}
