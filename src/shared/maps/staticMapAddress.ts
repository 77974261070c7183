import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'

export interface Position { latitude: number, longitude: number }

const { origin } = new URL(OV_CONSTANTS.APIUrls.externalEndPoints.GOOGLE_MAPS_URL)
const letter = (index: number) => String.fromCharCode('A'.charCodeAt(0) + index)

/** A still map on which the places are marked A, B, C. */
export function staticMapAddress(places: Position[], width: number, height: number) {
  const markers = places.map(({ latitude, longitude }, index) =>
    `markers=label:${letter(index)}|${latitude},${longitude}`)
  return `${origin}/maps/api/staticmap?size=${width}x${height}&maptype=roadmap&symbol=google.maps.SymbolPath.CIRCLE`
    + `&${markers.join('&')}&key=${configConstant.GOOGLE_GEO_API_KEY}`
}
