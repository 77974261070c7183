import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import { RestClient } from '@/core/rest/client'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import type { GeocodingAnswer } from '../commonUtils/device/getCityStateFromZipcode'
import { roughly } from '../filters/location/searchPosition'
import type { Position } from './staticMapAddress'

const { POSTAL_CODE_TEXT } = OV_CONSTANTS

/** Sends requests to the maps provider by a `RestClient` of its own, so without the session's headers. */
export class GoogleMapsService {
  readonly #client = new RestClient()
  #ask = (query: { address: string } | { latlng: string }) => this.#client.one(configConstant.GEOCODER_URL)
    .get<GeocodingAnswer>({ ...query, key: configConstant.GOOGLE_GEO_API_KEY || undefined })

  /** Positions found before, by text, so that they aren't requested again. */
  readonly #known = new Map<string, Position>()
  forget() { this.#known.clear() }

  /** The position of an address, a city or a postal code. */
  async geocode(text: string): Promise<Position | undefined> {
    if (!this.#known.has(text)) {
      const { results } = await this.#ask({ address: text })
      const found = results?.[0]?.geometry?.location
      if (found) this.#known.set(text, roughly({ latitude: found.lat, longitude: found.lng }))
    }
    return this.#known.get(text)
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
forgetWithMember({ forget: () => Orvia.services.googleMapsService.forget() })
