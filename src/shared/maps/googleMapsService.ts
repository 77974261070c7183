import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import { RestClient } from '@/core/rest/client'
import type { GeocodingAnswer } from '../commonUtils/device/getCityStateFromZipcode'

const { POSTAL_CODE_TEXT } = OV_CONSTANTS

/** Asks the maps provider. Its client is its own: the session's headers are not for others. */
export class GoogleMapsService {
  readonly #client = new RestClient()

  /** `zipcode` is absent where the place has none. */
  async getZipCodeFromLatLong(latitude: number, longitude: number): Promise<{ zipcode?: string }> {
    const { results } = await this.#client.one(configConstant.GEOCODER_URL)
      .get<GeocodingAnswer>({ latlng: `${latitude},${longitude}`, key: configConstant.GOOGLE_GEO_API_KEY })
    const parts = results?.[0]?.address_components ?? []
    return { zipcode: parts.find(({ types }) => types[0] === POSTAL_CODE_TEXT)?.long_name }
  }
}

declare module '@/core/orvia' {
  interface Services { googleMapsService: GoogleMapsService }
}
Orvia.service('googleMapsService', () => new GoogleMapsService())
