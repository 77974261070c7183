import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import { RestClient } from '@/core/rest/client'
import type { StateOption } from '../../records/choice'
import { getKey } from '../text/getKey'

export interface GeocodingAnswer {
  results?: {
    address_components: { types: string[], short_name: string, long_name: string }[]
    geometry?: { location: { lat: number, lng: number } }
  }[]
}
interface ZipcodeLocation { state: StateOption | '', city: string }

// A client of its own, so that the session's headers don't go to the geocoder.
const maps = new RestClient()
const answers = new Map<string, Promise<GeocodingAnswer>>()

function geocode(zipCode: string) {
  const kept = answers.get(zipCode)
  if (kept) return kept
  const { GEOCODER_URL, GOOGLE_GEO_API_KEY } = configConstant
  const answer = maps.one(GEOCODER_URL).forEverybody().get<GeocodingAnswer>({ address: zipCode, key: GOOGLE_GEO_API_KEY || undefined })
  answers.set(zipCode, answer)
  answer.catch(() => answers.delete(zipCode))
  return answer
}

/** The states as they were loaded last, for views from outside packages. */
export const stateOptions: StateOption[] = []

/** The city and the state of a geocoding answer; nothing when it names neither. */
export async function handleSuccessResponse(answer: GeocodingAnswer): Promise<ZipcodeLocation | undefined> {
  const options = await Orvia.services.accountsService.getStateOptions()
  stateOptions.splice(0, stateOptions.length, ...options)
  const parts = answer.results?.[0]?.address_components ?? []
  const stateName = getKey(parts, 'administrative_area_level_1')?.short_name
  const state = options.find(({ value }) => value === stateName) ?? ''
  const city = getKey(parts, 'locality')?.long_name ?? ''
  return state || city ? { state, city } : undefined
}

export const getCityStateFromZipcode = async (zipCode: string): Promise<ZipcodeLocation | undefined> =>
  handleSuccessResponse(await geocode(zipCode))
