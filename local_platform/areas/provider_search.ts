/*
 * Answers provider searches in the format of a search index, drawing on the care directory. A
 * request's search variables are translated into the directory's terms, the matches are filtered
 * and cut to a page, and resultOf turns each one on that page into an index record with the
 * member's own marks and free times. Specialty names pass through fromIndex on the way in and
 * toIndex on the way out. Listing, suggestions and detail lookup share idOf, so an id from a
 * search can be used to ask for details.
 */
import type {
  PssDetailQuery, PssLocation, PssProviderResult, PssQuery, PssSuggestion,
} from '@/shared/records/providerSearch'
import type { FacilityPracticeLocation, FacilityRecord, ProviderRecord } from '@/shared/records/providerRecords'
import { aliasOf, everybody, filterChoices, freeSpots, freeTimes, plans, search, specialties } from '../careDirectory'
import type { Found, Wanted } from '../careDirectory'
import { ownOf, recordOf } from '../careRecords'
import type { Asked, Handlers } from '../platform'
import { physicians } from '../world'
import type { Place } from '../world'
import { freeWith } from './appointments'

/** Only the platform's own search finds Dr. Sloan, this one doesn't. */
const isKnown = ({ provider }: Found) => provider?.id !== physicians.sloan.id
/**
 * The facility is looked at first, and `provider!` counts on a provider being there whenever the
 * facility is missing.
 */
const idOf = ({ facility, provider }: Found) => facility ? aliasOf(facility) : provider!.npi

/**
 * The index has its own name for one specialty. 'Emergency Care' goes out as 'Emergency
 * Department', and when the client sends that back as a filter, fromIndex restores the name that
 * the directory is searched by.
 */
const inIndex = 'Emergency Department'
const toIndex = (name: string) => name === 'Emergency Care' ? inIndex : name
const fromIndex = (name: string) => name === inIndex ? 'Emergency Care' : name

const variables = <T>({ body }: Asked) => (body.variables as { search: T }).search
/**
 * A position needs both coordinates. If either is missing or 0, the result is undefined and the
 * search runs without a starting point.
 */
const positionOf = ({ search_position: position }: Pick<PssQuery, 'search_position'>): Wanted['from'] =>
  position?.lat && position.lon ? { latitude: position.lat, longitude: position.lon } : undefined

const locationOf = ({ city, latitude, longitude, miles, name, phone, state, ...address }: Place & { miles: number }): PssLocation => ({
  address: {
    name, line: [address.address_line_1, address.address_line_2].filter(Boolean), city, state, postalCode: address.zipcode,
  },
  position: { lat: latitude, lon: longitude }, telecom: [{ system: 'phone', value: phone }], distanceInMiles: miles,
})
/**
 * Three accepted insurances are enough for Tier1; with two or fewer it is Tier2.
 */
const tier = (insurances: string[]) => {
  const [value, display] = insurances.length > 2 ? ['Tier1', 'Brook-Network'] : ['Tier2', 'Other']
  return [{ plan: [{ identifier: [{ value }], network: [{ display }] }] }]
}

function resultOf(found: Found, asked: Asked): PssProviderResult {
  const { facility, places, provider } = found
  const own = ownOf(asked.platform, asked.member)
  const { id, insurances, specialities } = facility ?? provider!
  const isUrgent = specialities.includes('Urgent Care')
  // The app has to find the nearest location itself: here they are sorted by id.
  const location = [...places].sort((a, b) => b.id - a.id).map(locationOf)
  // Providers offer their free times and urgent care facilities their free spots. Other facilities
  // get an empty list, so they are never bookable online. The times then pass freeWith, which is
  // given the member's request and the id.
  const times = (provider ? freeTimes(id) : isUrgent ? freeSpots(facility!) : []).filter(freeWith(asked, id))
  return {
    id: idOf(found), type: facility ? 'practice' : 'person', is_practice: !!facility, location,
    specialty: specialities.map((name) => ({ display: toIndex(name), system: 'specialty' })), photo: [{ url: 'null' }],
    next_available_slot: times.map((time) => ({ start: time.toISOString() })), bookable: { online: times.length > 0 },
    patients_favorite: own.favorites.has(id), pcp: own.primaryCare.has(id), insurance_plan: tier(insurances),
    ...facility ? { content: facility.name, facility_id: facility.code, phone: facility.phone } : {
      npi: provider!.npi, name: [{ given: [provider!.first_name], family: provider!.last_name }],
      qualification: [{ display: 'MD' }],
    },
  }
}

const ORDERS = { next_available: 'availability', first_name: 'alphabetical', distance: 'distance' }
/**
 * Only the directory's names are lowercased here, so a language has to arrive in lower case to be
 * matched. One that isn't found is passed on as it came.
 */
const languageOf = (name: string) => filterChoices.languages.find((one) => one.name.toLowerCase() === name)?.name ?? name

function providers(asked: Asked) {
  const query = variables<PssQuery>(asked)
  // `id_` may be one id, a list or absent; flat() makes a list of each. An empty list means no
  // restriction by id.
  const ids = [query.id_ ?? []].flat()
  // Insurances arrive as payor and plan in one text. The first hyphen loses the spaces around it,
  // so 'Payor - Plan' is compared as 'Payor-Plan'; a text that fits no plan is dropped from the
  // filter. After the search, a set `index` leaves only facilities.
  const found = search({
    text: query.search, specialities: query.specialty?.map(({ display }) => fromIndex(display)),
    gender: query.gender?.[0]!.toUpperCase(), languages: query.language?.map(languageOf), age: query.ages_accepted?.years.gte,
    plans: query.insurance?.flatMap(({ display }) => plans
      .find((one) => `${one.insurance_payor}-${one.insurance_plan}` === display.replace(/ ?- ?/, '-'))?.insurance_plan ?? []),
    testing: query.covid_testing_location, before: query.next_available_slot?.[0]?.end, from: positionOf(query), distance: query.search_position?.distance,
    sort: query.order_by?.[0] && ORDERS[query.order_by[0].field],
  }).filter((one) => isKnown(one) && (!ids.length || ids.includes(idOf(one))) && (!query.index || one.facility))
  // The count and the specialty filters come from all matches, not just from the page. With limit
  // 25 and offset 25, matches 26 to 50 are turned into results.
  const { limit = 25, offset = 0 } = query
  return {
    total_count: found.length, results: found.slice(offset, offset + limit).map((one) => resultOf(one, asked)),
    filter_values: [{
      field: 'specialty',
      values: [...new Set(found.flatMap(({ facility, provider }) => (facility ?? provider!).specialities))].sort()
        .map((name) => ({ value: toIndex(name) })),
    }],
  }
}

function suggestions(asked: Asked): PssSuggestion[] {
  const text = variables<PssQuery>(asked).search?.toLowerCase() ?? ''
  // Specialties stand before providers and facilities, so they take the ten places first. An empty
  // text is contained in every name and gives the first ten entries.
  return [
    ...specialties.map(({ name }) => ({ text: toIndex(name), type: 'specialty', field: 'specialty' })),
    ...everybody().filter(isKnown).map((one) => ({
      id: idOf(one), text: one.facility?.name ?? `${one.provider!.first_name} ${one.provider!.last_name}`,
      type: one.facility ? 'practice' : 'person', field: 'name',
    })),
  ].filter((one) => one.text.toLowerCase().includes(text)).slice(0, 10)
}

/** This search has neither opening hours nor phone numbers of places. */
const withoutHours = ({ extra_data: _, phone: _phone, scheduling_phone_numbers: _numbers, scheduling_time: _hours, ...place }: FacilityPracticeLocation) =>
  ({ ...place, phone: null })

/** A provider's record, without the platform's id and `favorite`. */
function detail(asked: Asked) {
  const query = variables<PssDetailQuery>(asked)
  // An id that fits nobody ends in null, so the handler answers with an empty provider or facility
  // instead of a refusal.
  const one = everybody(positionOf(query)).find((found) => isKnown(found) && query.id_.includes(idOf(found)))
  if (!one) return null
  // The record belongs to a provider or a facility, hence the Partial of both: fields that one
  // kind lacks come out undefined.
  const { accepted_insurances, certifications, languages, name, practice_locations, specialities, user } =
    recordOf(one, ownOf(asked.platform, asked.member)) as Partial<ProviderRecord & FacilityRecord>
  // The same entry is also given in search format, so the tier and free times here are worked out
  // just as in a list of results.
  const result = resultOf(one, asked)
  return {
    accepted_insurances, certifications, languages, name, specialities, user,
    practice_locations: one.facility ? (practice_locations as FacilityPracticeLocation[]).map(withoutHours) : practice_locations,
    insurance_plan: result.insurance_plan, providers: { results: [result] },
  }
}

/**
 * Both detail requests use the same lookup by id. Neither checks whether the id belongs to the
 * kind that was asked for; only the key of the answer differs.
 */
export const providerSearch: Handlers = {
  'pss.getConfig': { POST: () => ({ config: { id: 'orvia' } }) },
  'pss.getProviders': { POST: (asked) => ({ providers: providers(asked) }) },
  'pss.getTypeahead': { POST: (asked) => ({ providers: { search_as_you_type: suggestions(asked) } }) },
  'pss.getProviderDetails': { POST: (asked) => ({ provider: detail(asked) }) },
  'pss.getFacilityDetails': { POST: (asked) => ({ facility: detail(asked) }) },
  'pss.interacted': { POST: () => ({ interacted: true }) },
}
