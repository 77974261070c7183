/*
 * Serves the platform's own provider pages: search, suggestions, single records, and the member's
 * changes to them. Query parameters become a Wanted for the directory search, whose matches are
 * turned into records carrying the member's marks and then filtered by the remaining switches.
 * Doctors and facilities that a member enters by hand live in the member's own state and are
 * merged into those lists or looked up ahead of the directory. Favorites, primary care and
 * confirmations change that same state, which is why a later search shows them.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ProviderConfirmation, ProviderToConfirm } from '@/modules/my_doctors/confirm_your_doctors/confirmYourDoctorService'
import { formatAddress } from '@/shared/commonUtils/text/formatAddress'
import type {
  Coverage, DoctorForm, FacilityForm, FacilityRecord, LocationProvider, ProviderRecord, ProviderSearchPage, ProviderSuggestions,
} from '@/shared/records/providerRecords'
import type { CareOption, HealthCondition } from '@/modules/symptom_checker/symptomCheckerService'
import {
  everybody, facilities, filterChoices, nameOf, plans, providers as people, search, specialties, vaccinationSites,
} from '../careDirectory'
import type { Found, Wanted } from '../careDirectory'
import { addedOf, doctorByHand, facilityByHand, ownOf, recordOf, resultOf, subTypes } from '../careRecords'
import { Refusal } from '../platform'
import type { Asked, Handlers } from '../platform'
import { home, practices } from '../world'
import { placeNamed } from './geocoder'
import { completeTodo } from './onboarding'
import { homeOf } from './profile'

const { ONBOARDING_TODOS: TODOS, settings: { BAD_REQUEST, NOT_FOUND } } = OV_CONSTANTS
const PAGE = 25

// The search

type Choices = keyof typeof filterChoices
/**
 * Ids come from the query as text, so the directory's ids are compared as text, too. An unknown id
 * gives an empty name, not an error.
 */
const nameOfChoice = (choices: Choices, id: string) => filterChoices[choices].find((one) => String(one.id) === id)?.name ?? ''
/**
 * Only the exact text 'true' switches something on; '1' or 'True' leave it off.
 */
const isOn = (value?: string) => value === 'true'

function wantedOf(asked: Asked): Wanted {
  const { every, query } = asked
  const chosen = (key: string, choices: Choices) => every(key).map((id) => nameOfChoice(choices, id))
  // Sub-specialities are listed with their own id but the name of their parent. Choosing one
  // therefore searches for the whole parent specialty.
  const parts = specialties.flatMap((one) => [one, ...one.sub_specialities?.map(({ id }) => ({ id, name: one.name })) ?? []])
  // Unknown specialties and insurances vanish from the filter, as flatMap drops the empty lists.
  // Numbers are converted only if they were given, because Number(undefined) would be NaN and not
  // a missing value.
  return {
    text: query.search ?? query.content,
    specialities: every('speciality').flatMap((id) => parts.find((one) => String(one.id) === id)?.name ?? []),
    conditions: chosen('condition', 'conditions'), treatments: chosen('treatment', 'treatments'),
    programs: chosen('programs', 'programs'), languages: chosen('languages', 'languages'),
    plans: every('insurances').flatMap((id) => plans.find((one) => String(one.id) === id)?.insurance_plan ?? []),
    practices: [...every('facilities'), ...every('practice')].map(Number),
    virtual: every('in_person_or_virtual').includes('2'), testing: isOn(query.covid_testing_location),
    gender: query.gender, age: query.patient_age ? Number(query.patient_age) : undefined, before: query.available_before,
    from: positionOf(asked), distance: query.distance ? Number(query.distance) : undefined, sort: query.sort,
  }
}
/**
 * A zip code wins over coordinates, and without either the member's home is the starting point.
 * Coordinates are still text here, so '0' counts as given.
 */
const positionOf = ({ member, query: { latitude, longitude, zipcode } }: Asked) => zipcode ? placeNamed(zipcode)
  : latitude && longitude ? { latitude: Number(latitude), longitude: Number(longitude) } : homeOf(member)

/** Providers whom the member has added only show in the member's own list, and in suggestions by name, so that nobody adds one twice. */
function found(asked: Asked) {
  const { every, member, platform, query } = asked
  const own = ownOf(platform, member)
  const records = search(wantedOf(asked)).map((one) => recordOf(one, own))
  const text = (query.search ?? query.content ?? '').toLowerCase()
  // This is the case of looking a doctor up by name: text in `content`, restricted to people.
  const isNamed = !!query.content && isOn(query.physician_data_only)
  // Entries added by hand join only such a lookup or the list of associated providers, and never a
  // search within a practice. They haven't gone through the directory search, so their names are
  // matched against the text here; an empty text keeps them all.
  const written = !(isNamed || isOn(query.show_associated_providers)) || query.practice ? []
    : addedOf(own).filter((record) => ('user' in record ? record.user.full_name : record.name).toLowerCase().includes(text))
  // Added entries are appended at the end, so without a chosen order the list is sorted by
  // distance again. If an order was chosen, they stay behind the directory's matches.
  if (written.length) {
    records.push(...written)
    if (!query.sort) records.sort((a, b) => a.miles! - b.miles!)
  }
  const npis = every('npis')
  // A search within a practice lists people only, just like the explicit switch.
  const people = isOn(query.physician_data_only) || !!query.practice
  return records.filter((record) => {
    const isPerson = 'user' in record
    // Each condition counts only if its switch is on, and all of them have to hold. Asking for
    // people only and practices only at once therefore finds nothing. Added entries pass as
    // associated even when they are not marked as favorites; `written.includes` compares the
    // objects themselves, so they must not be copied before this point.
    return (!people || isPerson) && (!isOn(query.practice_data_only) || !isPerson)
      && (!isOn(query.show_associated_providers) || record.favorite || (isPerson && record.pcp) || written.includes(record))
      && (!isOn(query.patients_favorite) || record.favorite) && (!isOn(query.patients_pcp) || (isPerson && record.pcp))
      && (!npis.length || (isPerson && npis.includes(record.npi ?? '')))
      && (!isOn(query.covid_vaccine_location) || (!isPerson && record.id in vaccinationSites))
      && (!isOn(query.hospital_location_only) || vaccinationSites[record.id]?.isHospital)
      && (!query.state || query.state === home.state)
  })
}

function searchPage(asked: Asked): ProviderSearchPage {
  const { page = 1, page_size = PAGE, search: text } = asked.query
  const records = found(asked)
  // Pages count from 1. Page 2 with 25 a page covers indexes 25 to 49; with 60 records, its end of
  // 50 is below 60 and `next` names page 3, while page 3 ends at 75 and has no next.
  const start = (Number(page) - 1) * Number(page_size)
  const end = start + Number(page_size)
  return {
    count: records.length, results: records.slice(start, end).map(resultOf),
    next: end < records.length ? `?page=${Number(page) + 1}` : null, has_member_connections: ownOf(asked.platform, asked.member).connected.size > 0,
    reqParams: { search: text },
  }
}

function suggestions(asked: Asked): ProviderSuggestions {
  const text = asked.query.content?.toLowerCase() ?? ''
  // Specialties are suggested unless only doctors are wanted. The providers come from the same
  // `found` as the full search, with at most ten of them if no page size is given.
  return {
    specialities: isOn(asked.query.physician_data_only)
      ? [] : specialties.filter(({ name }) => name.toLowerCase().includes(text)),
    results: found(asked).slice(0, Number(asked.query.page_size ?? 10)).map((record) => {
      const { is_practice, nearest_address } = resultOf(record)
      return {
        id: record.id, full_name: 'user' in record ? record.user.full_name : record.name, is_practice, profile_image: '',
        user: 'user' in record ? record.user : undefined, address: formatAddress(nearest_address ?? {}),
        city: nearest_address?.city ?? '', state: nearest_address?.state ?? '',
      }
    }),
  }
}

// One provider or facility

const missing = () => new Refusal(NOT_FOUND, { detail: 'Not found.' })
function detail(asked: Asked, fits: (one: Found) => boolean) {
  const { ids: [id], member, platform } = asked
  const own = ownOf(platform, member)
  // The member's own entries are looked through first and returned as they are. Only a directory
  // entry still has to be combined with the member's marks by recordOf.
  const entry = addedOf(own).find((record) => String(record.id) === id)
  const one = everybody(positionOf(asked)).find(fits)
  if (!entry && !one) throw missing()
  return entry ?? recordOf(one!, own)
}
/**
 * The id in the path is an npi when `is_npi` is on, otherwise the directory's id. Facilities work
 * alike, with their code and `is_alias`.
 */
const provider = (asked: Asked) => detail(asked, ({ provider: one }) =>
  asked.ids[0] === (isOn(asked.query.is_npi) ? one?.npi : String(one?.id)))
const facility = (asked: Asked) => detail(asked, ({ facility: one }) =>
  asked.ids[0] === (isOn(asked.query.is_alias) ? one?.code : String(one?.id)))

function toggle({ ids: [id], member, platform }: Asked, list: 'favorites' | 'primaryCare') {
  const own = ownOf(platform, member)
  const number = Number(id)
  // Set.delete says whether the id was in the list: if it was, it is now gone and nothing more is
  // needed; if not, it is added. One call thus serves both directions.
  if (!own[list].delete(number)) own[list].add(number)
  // This has to be worked out before the id joins `connected`, or it would never be true. Marking
  // a provider for the first time gives true; unmarking it and marking it again gives false both
  // times, as `connected` keeps the id.
  const connected_first_time = own[list].has(number) && !own.connected.has(number)
  own.connected.add(number)
  if (own[list].has(number)) completeTodo({ member, platform }, TODOS.ADD_PROVIDER.id)
  return { connected_first_time }
}

/** A phone number that is refused, as if another provider had it. */
const TAKEN = '+12025550100'
/**
 * Adds an entry if the path has no id and replaces one if it has. The refusal of the phone number
 * comes first, so a refused form changes nothing.
 */
function keep<Form extends DoctorForm | FacilityForm>(
  { body, ids: [id], member, platform }: Asked, make: (id: number, form: Form) => ProviderRecord | FacilityRecord,
) {
  const form = body as unknown as Form
  if (form.phone === TAKEN) {
    throw new Refusal(BAD_REQUEST, { data: {
      phone: ['This phone number belongs to another provider.'], non_field_errors: ['We could not find this address.'],
    } })
  }
  const own = ownOf(platform, member)
  // A removed entry can't be edited; it counts as missing until it is restored.
  const entry = own.added.find(({ isRemoved, record }) => String(record.id) === id && !isRemoved)
  if (id && !entry) throw missing()
  // An edited record keeps its id, because favorites and primary care refer to it by id alone.
  // Only a new one draws a fresh id.
  const record = make(entry?.record.id ?? platform.newId(), form)
  if (entry) entry.record = record
  else {
    // A new entry becomes a favorite at once and completes the to-do for adding a provider.
    // Editing does neither.
    own.added.push({ record })
    own.favorites.add(record.id)
    completeTodo({ member, platform }, TODOS.ADD_PROVIDER.id)
  }
  return record
}
/**
 * Deleting only sets a flag, and undeleting clears it through this same function. For that reason
 * the search here includes entries already flagged, unlike the one in `keep`.
 */
function remove({ ids: [id], member, platform }: Asked, isRemoved: boolean) {
  const entry = ownOf(platform, member).added.find(({ record }) => String(record.id) === id)
  if (!entry) throw missing()
  entry.isRemoved = isRemoved
}

function coverage({ query: { insurance, physician, practice } }: Asked): Coverage {
  const name = plans.find(({ id }) => String(id) === insurance)?.insurance_plan ?? ''
  // If a physician and a practice are both given, the physician's insurances decide, and the
  // practice is merely returned as a location when covered. An id that fits nobody counts as not
  // covered.
  const one = physician ? people.find(({ id }) => String(id) === physician) : facilities.find(({ id }) => String(id) === practice)
  const is_covered = !!one?.insurances.includes(name)
  return { is_covered, practice_locations: practice && is_covered ? [Number(practice)] : undefined }
}

/** Who vaccinates at a place: in a vaccination center anybody, elsewhere only providers who practise there. */
function atLocation({ ids: [id], query }: Asked) {
  // An unknown place isn't refused: no provider practises there, so the list is empty and `place!`
  // below is never read.
  const place = facilities.find((one) => id === (isOn(query.is_alias) ? one.code : String(one.id)))
  const isVaccinating = place?.name.includes('Vaccination')
  const results = people.filter(({ practices: at }) => isVaccinating || at.some((one) => one.id === place?.id)).slice(0, 3)
    .map((one): LocationProvider => ({
      id: one.id, profile_photo: '', practice_location_id: place!.id, vaccine_location_settings: { show_multiple_providers_slot: true },
    }))
  return { count: results.length, results }
}

const conditions: HealthCondition[] = [
  'Back pain', 'Chest pain', 'Cough', 'Fever', 'High blood pressure', 'Rash', 'Sprained ankle', 'Loss of taste',
].map((name, index) => ({ id: index + 1, name, priority: index + 1 }))
/**
 * The ids come in the order of `specialties`, not in that of the names given, and names that
 * aren't found are skipped.
 */
const idsOf = (...names: string[]) => specialties.filter(({ name }) => names.includes(name)).map(({ id }) => id)
const careOptions = (): CareOption[] => [
  { name: 'Primary Care', specialities: idsOf('Primary Care') },
  { name: 'Speciality Care', specialities: idsOf('Cardiology', 'Dermatology', 'Orthopedics', 'Endocrinology') },
  { name: 'Urgent Care', specialities: idsOf('Urgent Care') }, { name: 'Emergency Care', specialities: idsOf('Emergency Care') },
  { name: 'Physical Therapy', specialities: idsOf('Sports Medicine', 'Orthopedics') },
  { name: 'COVID-19', specialities: [] },
].map((option, index) => ({ ...option, priority: index + 1 }))
/** The last condition has no care options. */
const careFor = ({ every }: Asked) => {
  const ids = every('health_condition_ids').map(Number)
  // This rests on the order of `conditions`: one added at the end would become the one without
  // care options.
  if (ids.includes(conditions.at(-1)!.id)) return []
  // Without conditions all options show. Otherwise the parity of id plus index picks them:
  // condition 1 gives indexes 0, 2 and 4, condition 2 the other three, and both together all six.
  // Options keep the priority from the full list, so those of condition 1 have 1, 3 and 5.
  return careOptions().filter((_, index) => !ids.length || ids.some((id) => (id + index) % 2))
}

const toConfirm = (): ProviderToConfirm[] => [people[4]!, people[6]!].map((provider, index): ProviderToConfirm => ({
  id: index + 1, member_provider_id: 400 + index, provider_id: provider.id, provider_name: nameOf({ provider }),
  provider_address: provider.practices[0], is_facility: false,
})).concat({
  id: 3, member_provider_id: 402, provider_id: practices.imaging.id, provider_name: practices.imaging.name,
  provider_address: practices.imaging, is_facility: true,
})

/**
 * toConfirm supplies the starting list for a member. `confirm` takes entries out of the array it
 * gets from here, so that has to be the stored one and not a copy.
 */
const unconfirmed = ({ member, platform }: Asked) => platform.own(member, 'unconfirmed providers', toConfirm)
function confirm(asked: Asked) {
  const { member, platform } = asked
  const { member_physicians, member_practices } = asked.body as unknown as ProviderConfirmation
  const own = ownOf(platform, member)
  // The to-do is completed by sending the form, even if some providers were left unanswered.
  completeTodo(asked, TODOS.CONFIRM_YOUR_PROVIDER.id)
  const list = unconfirmed(asked)
  // The loop runs over a copy because entries are spliced out of the list on the way; looping over
  // the list itself would skip the one after each removal.
  for (const one of [...list]) {
    const isOwn = (one.is_facility ? member_practices : member_physicians)[one.member_provider_id]
    // No answer and a no are different things. Unanswered providers stay in the list for another
    // time, a yes makes a favorite, and a no takes the provider out of favorites and primary care.
    if (isOwn === undefined) continue
    list.splice(list.indexOf(one), 1)
    if (isOwn) {
      own.favorites.add(one.provider_id)
      completeTodo(asked, TODOS.ADD_PROVIDER.id)
    } else for (const marked of [own.favorites, own.primaryCare]) marked.delete(one.provider_id)
  }
}

/**
 * Adding and editing share `keep`, told apart by the id in the path, and deleting and restoring
 * share `remove`, told apart by the flag.
 */
export const providers: Handlers = {
  care_options: { GET: careFor },
  health_conditions: { GET: () => conditions },
  confirm_your_doctors: { GET: unconfirmed, POST: confirm },
  doctor_search_by_text: { GET: searchPage },
  doctor_type_ahead_new: { GET: suggestions },
  doctor_all: { GET: (asked) => found(asked).filter((record) => 'user' in record) },
  vaccine_location_providers: { GET: atLocation },

  doctor_add: { POST: (asked) => keep<DoctorForm>(asked, doctorByHand) },
  'doctor.base': {
    GET: provider, PUT: (asked) => keep<DoctorForm>(asked, doctorByHand), DELETE: (asked) => remove(asked, true),
  },
  'facility.base': {
    GET: facility, POST: (asked) => keep<FacilityForm>(asked, facilityByHand),
    PUT: (asked) => keep<FacilityForm>(asked, facilityByHand), DELETE: (asked) => remove(asked, true),
  },
  'doctor.undelete': { PUT: (asked) => remove(asked, false) },
  'doctor.favorite': { POST: (asked) => toggle(asked, 'favorites') },
  'facility.favorite': { POST: (asked) => toggle(asked, 'favorites') },
  'doctor.pcp': { POST: (asked) => toggle(asked, 'primaryCare') },

  doctor_specialities: { GET: () => specialties },
  popular_specialities: { GET: () => specialties.slice(0, 5) },
  provider_filters: { GET: () => filterChoices },
  provider_sub_types: { GET: () => subTypes },
  insurance_provider: {
    GET: ({ query }) => {
      // The physician may be named by id or by npi. If none matches, the answer is the full list
      // of plans.
      const physician = people.find(({ id, npi }) => [String(id), npi].includes(query.physician_id ?? ''))
      return physician ? plans.filter(({ insurance_plan }) => physician.insurances.includes(insurance_plan)) : plans
    },
  },
  check_coverage: { GET: coverage },
  client_sso_login: { POST: ({ origin }) => ({ redirection_url: `${origin}/partner/Care Telemedicine` }) },
}
