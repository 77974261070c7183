import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import { RestClient } from '@/core/rest/client'
import type { GeocodingAnswer } from '../commonUtils/device/getCityStateFromZipcode'
import { roughly } from '../filters/location/searchPosition'
import type { Position } from './staticMapAddress'

const { POSTAL_CODE_TEXT } = OV_CONSTANTS

/** Asks the maps provider. Its client is its own: the session's headers are not for others. */
export class GoogleMapsService {
  readonly #client = new RestClient()
  #ask = (query: { address: string } | { latlng: string }) => this.#client.one(configConstant.GEOCODER_URL)
    .get<GeocodingAnswer>({ ...query, key: configConstant.GOOGLE_GEO_API_KEY || undefined })

  /** Where an address, a city or a postal code lies; nothing when nobody knows. */
  async geocode(text: string): Promise<Position | undefined> {
    const { results } = await this.#ask({ address: text })
    const found = results?.[0]?.geometry?.location
    return found && roughly({ latitude: found.lat, longitude: found.lng })
  }

  /** `zipcode` is absent where the place has none. */
  async getZipCodeFromLatLong(latitude: number, longitude: number): Promise<{ zipcode?: string }> {
    const { results } = await this.#ask({ latlng: `${latitude},${longitude}` })
    const parts = results?.[0]?.address_components ?? []
    return { zipcode: parts.find(({ types }) => types[0] === POSTAL_CODE_TEXT)?.long_name }
  }
}

declare module '@/core/orvia' {
  interface Services { googleMapsService: GoogleMapsService }
}
Orvia.service('googleMapsService', () => new GoogleMapsService())
