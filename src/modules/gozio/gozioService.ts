import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { MeasuredPlace, PlaceGroup, PlaceQuery, PlaceSearchAnswer } from './placeRecords'

const { endpoints } = OV_CONSTANTS.APIUrls

/** The places of the client's campuses. */
export class GozioService {
  constructor(private services: Services) {}
  #part = (path: string) => this.services.Divurodarez.one(path).inBackground()

  getPlaceList = (query: PlaceQuery) => this.#part(endpoints.place_list).get<PlaceSearchAnswer>(query)
  getPlaceGroupList = () => this.#part(endpoints.place_group_list).get<PlaceGroup[]>()

  /** What the phone has measured on the campus comes first, then what the server knows by miles. */
  placeComparator = (a: MeasuredPlace, b: MeasuredPlace): number => {
    const [feetOfA, feetOfB] = [Number(a.distanceInFeet) || Infinity, Number(b.distanceInFeet) || Infinity]
    if (feetOfA !== feetOfB) return feetOfA - feetOfB
    return (Number(a.distance) || 0) - (Number(b.distance) || 0)
  }
}

declare module '@/core/orvia' {
  interface Services { gozioService: GozioService }
}
Orvia.service('gozioService', (services) => new GozioService(services))
