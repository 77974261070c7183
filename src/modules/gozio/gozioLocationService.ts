import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { numberOf } from '@/core/texts/numberOf'
import { translate } from '@/core/texts/texts'
import { buildingMaps, inTime, tellFailure } from './buildingMaps'
import type { SavedParking } from './placeRecords'

export interface ParkingSpot {
  siteId?: string
  placeId?: string | null
  x?: number | string | null
  y?: number | string | null
  image?: string | null
}
export interface LocationUpdate {
  /** The campus that the member is on. */
  hospitalId: string | null
  isInParkingArea: boolean
  parkingSpot: ParkingSpot | null
}
/** The parking spot to save; an empty `image` removes the photo. */
export interface NewParkingSpot { siteId?: string, placeId?: string, x?: number, y?: number, image?: File | '' }

const { settings: { NOT_FOUND } } = OV_CONSTANTS
const INTERVAL = 10_000
const NOWHERE: LocationUpdate = { hospitalId: null, isInParkingArea: false, parkingSpot: null }
const spotOf = ({ image, place_id, site_id, x, y }: SavedParking): ParkingSpot => ({ siteId: site_id, placeId: place_id, x, y, image })

/** Polls the member's location on a campus while a screen needs it, and holds their parking spot. */
export class GozioLocationService {
  constructor(private services: Services) {}
  #now = NOWHERE
  /** Number of the current polling. Each start or stop raises it, which ends the polling before. */
  #chain = 0

  getCurrentLocationData = () => this.#now
  forget() { this.#now = NOWHERE; this.#chain++ }

  /** Resolves after the first look for the member and for their parking spot. */
  startLocationPolling = () => Promise.all([this.#poll(++this.#chain), this.#findParking()])
  stopLocationPolling() { this.#chain++ }

  async #findParking() {
    const before = this.#now.parkingSpot
    // 404: there is no spot, or another phone has cleared it.
    const parkingSpot = await this.services.placeService.getParking().then(spotOf)
      .catch(({ status }: ApiError) => status === NOT_FOUND ? null : before)
    // Skip the answer if the spot was saved or cleared here meanwhile.
    if (this.#now.parkingSpot === before) this.#update({ parkingSpot })
  }

  async #poll(chain: number) {
    const wayfinding = await buildingMaps()
    if (!wayfinding || chain !== this.#chain) return
    try {
      const now = await inTime(wayfinding.getLocation())
      if (chain !== this.#chain) return
      if (now) this.#update({ hospitalId: now.isOnSite ? now.placeId : null, isInParkingArea: now.isOnSite && now.isInParkingArea })
      setTimeout(() => { void this.#poll(chain) }, INTERVAL)
    } catch (error) {
      if (chain === this.#chain) tellFailure(error)
    }
  }

  #update(news: Partial<LocationUpdate>) {
    const before = this.#now
    this.#now = { ...before, ...news }
    const isNews = (Object.keys(news) as (keyof LocationUpdate)[]).some((key) => before[key] !== this.#now[key])
    if (isNews) Orvia.broadcast('gozioLocationUpdated', this.#now)
  }

  /** Without a campus, shows an error and resolves with `undefined`. */
  async saveParkingSpot({ image, placeId, siteId, x, y }: NewParkingSpot): Promise<ParkingSpot | undefined> {
    const { appStorage, placeService } = this.services
    const site = siteId || this.#now.hospitalId
    if (!site) {
      tellFailure({ error: translate('Parking can only be saved inside a hospital site') })
      return undefined
    }
    const form = new FormData()
    form.append('site_id', site)
    if (placeId) {
      form.append('place_id', placeId)
      form.append('x', (numberOf(x) ?? 0).toFixed(6))
      form.append('y', (numberOf(y) ?? 0).toFixed(6))
    }
    if (image) {
      const { uuid } = appStorage.get<UserInfo>('user_info') ?? {}
      form.append('image', image, `parking_${site}_${uuid}${Date.now()}.jpeg`)
    } else if (image === '') form.append('image', '')
    const parkingSpot = spotOf(await placeService.saveParking(form))
    this.#update({ parkingSpot })
    return parkingSpot
  }

  async deleteParking() {
    // 404: another phone has cleared the spot already.
    await this.services.placeService.deleteParking().catch((error: ApiError) => { if (error.status !== NOT_FOUND) throw error })
    this.#update({ parkingSpot: null })
  }
}

forgetWithMember({ forget: () => Orvia.services.gozioLocationService.forget() })

declare module '@/core/orvia' {
  interface Services { gozioLocationService: GozioLocationService }
  interface AppEvents { gozioLocationUpdated: [now: LocationUpdate] }
}
Orvia.service('gozioLocationService', (services) => new GozioLocationService(services))
