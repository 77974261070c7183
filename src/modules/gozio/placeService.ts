/*
 * Wraps the requests for map details and for the parking spot, so that callers deal with records
 * instead of paths. The parking requests carry no id, since a member has one spot at most.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { IndoorMapDetails, SavedParking } from './placeRecords'

const { endpoints } = OV_CONSTANTS.APIUrls
const { base, indoor_map } = endpoints.places

/** What the maps of buildings need, and the member's parking spot. */
export class PlaceService {
  constructor(private services: Services) {}
  /**
   * The cast is for the type checker only: all parts of the path are passed on.
   */
  #part = (...path: string[]) => this.services.Divurodarez.one(...path as [string]).inBackground()

  async getIndoorMapDetails(placeId: string): Promise<IndoorMapDetails> {
    const details = await this.#part(base, placeId, indoor_map).get<IndoorMapDetails>()
    // Makes `locations` a list in any case, so callers can take its first entry without a check.
    return { ...details, locations: recordsOf(details.locations) }
  }
  /** Rejects with 404 if the member has no parking spot. */
  getParking = () => this.#part(endpoints.save_my_parking_spot).get<SavedParking>()
  saveParking = (form: FormData) => this.#part(endpoints.save_my_parking_spot).post<SavedParking>(form)
  deleteParking = () => this.#part(endpoints.save_my_parking_spot).remove()
}

declare module '@/core/orvia' {
  interface Services { placeService: PlaceService }
}
// Runs on import, so a module that needs the service has to import this one somewhere first.
Orvia.service('placeService', (services) => new PlaceService(services))
