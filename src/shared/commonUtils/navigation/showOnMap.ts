import { OV_CONSTANTS } from '@/core/constants'
import type { Position } from '../../records/providerRecords'

/** Opens a map site in its own window, with the place in the middle. */
export function showOnMap({ latitude, longitude }: Position, site: string = OV_CONSTANTS.APIUrls.externalEndPoints.google_maps) {
  const address = new URL('/maps', site)
  address.search = String(new URLSearchParams({ q: `${latitude},${longitude}`, z: '15' }))
  window.open(address, '_blank', 'location=yes,noopener')
}
