import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { recordsOf } from '@/core/rest/recordsOf'
import { asListed } from '@/core/texts/contains'
import type { MeasuredPlace, PlaceGroup, PlaceQuery, PlaceSearchAnswer } from './placeRecords'
import { hasMiles } from './whereabouts'

const { endpoints } = OV_CONSTANTS.APIUrls

/** Infinity - Infinity is NaN, so equal distances return early. */
const compare = (a: number, b: number) => a === b ? 0 : a - b

export class GozioService {
  constructor(private services: Services) {}
  #part = (path: string) => this.services.Divurodarez.one(path).inBackground()

  async getPlaceList(query: PlaceQuery) {
    const page = await this.#part(endpoints.place_list).get<PlaceSearchAnswer | null>({ ...query, search: asListed(query.search) })
    return { ...page, results: recordsOf(page?.results) }
  }
  /** Rejects with the response, if there is one, instead of the `ApiError`. */
  locationSearch = (query: PlaceQuery) => this.getPlaceList(query).catch((error: ApiError) => { throw error.response ?? error })
  getPlaceGroupList = () => this.#part(endpoints.place_group_list).get<PlaceGroup[] | null>().then(recordsOf)

  /** Sorts places measured by the phone first, then those with miles from the server. */
  placeComparator = (a: MeasuredPlace, b: MeasuredPlace): number => {
    const feetOf = ({ distanceInFeet }: MeasuredPlace) => Number(distanceInFeet) || Infinity
    const milesOf = ({ distance }: MeasuredPlace) => hasMiles(distance) ? Number(distance) : Infinity
    return compare(feetOf(a), feetOf(b)) || compare(milesOf(a), milesOf(b))
  }
}

declare module '@/core/orvia' {
  interface Services { gozioService: GozioService }
}
Orvia.service('gozioService', (services) => new GozioService(services))
