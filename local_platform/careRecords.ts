// Records of the providers in the directory, and what each member has marked, added and removed.
import { OV_CONSTANTS } from '@/core/constants'
import type {
  DoctorForm, FacilityForm, FacilityPracticeLocation, FacilityRecord, ProviderPracticeLocation, ProviderRecord,
  ProviderSearchResult,
} from '@/shared/records/providerRecords'
import { practiceStatus, providerStatus } from './areas/connections'
import { everySpeciality, isLab, nameOf, providers, specialtiesNamed, vaccinationSites } from './careDirectory'
import type { Found, SampleFacility, SampleProvider } from './careDirectory'
import { hundreds, manyDoctors } from './hundreds'
import type { SampleMember } from './members'
import type { Platform, Whose } from './platform'
import { careTeam, practices } from './world'
import type { Place } from './world'

const { ACCUMULATED_DOCTOR_PROFILE_STATUS: STATUS, specialities: { primaryCare, urgentCare } } = OV_CONSTANTS

/**
 * Ids count from 1 in list order, and both languages keep the same order, so id 3 is Laboratory in
 * one and Laboratorio in the other. facilityByHand looks names up by id and facilityRecord by
 * index, so a reordering here changes both.
 */
export const subTypes: Record<string, { id: number, name: string }[]> = {
  en: ['Clinic', 'Hospital', 'Laboratory', 'Urgent Care'].map((name, index) => ({ id: index + 1, name })),
  es: ['Clínica', 'Hospital', 'Laboratorio', 'Atención de urgencia'].map((name, index) => ({ id: index + 1, name })),
}

// Entries that members write themselves

const chosen = (ids: string[] = []) => everySpeciality.filter(({ id }) => ids.includes(String(id)))
/**
 * The one id serves as provider id and as location id, and the phone is repeated in the user, the
 * location and its address. Speciality ids arrive as texts; chosen matches them against the
 * directory, so the result has the directory's order and an unknown id simply drops out.
 */
export const doctorByHand = (
  id: number, { first_name, last_name, specialities, practice_name, phone, ...address }: DoctorForm,
): ProviderRecord => ({
  id, user: { first_name, last_name, full_name: `${first_name} ${last_name}`, phone }, specialities: chosen(specialities),
  practice_locations: [{
    practice_location_id: id, practice: practice_name, practice_phone: phone, address: { ...address, phone }, miles: 2,
  }],
  favorite: true, show_to_others: false, accumulated_status: STATUS.NOT_CONNECTED, any_un_authorized_location: true,
  miles: 2,
})
/**
 * The sub type is taken out of the form so that the remaining fields can be spread as the address.
 * Its name comes from facilityType instead: 1 gives Clinic, and a number that no sub type has
 * leaves the name undefined.
 */
export const facilityByHand = (
  id: number, { name, specialities, facilityType, provider_sub_type: _sameType, ...address }: FacilityForm,
): FacilityRecord => ({
  id, name, phone: address.phone, specialities: chosen(specialities),
  provider_sub_type_name: subTypes.en!.find((type) => type.id === facilityType)?.name,
  practice_locations: [{ practice_location_id: id, name, ...address, miles: 2 }],
  favorite: true, show_to_others: false, mrc_status: STATUS.NOT_CONNECTED, if_unauthorized: true, miles: 2,
})

/**
 * 150 physicians with ids 2000 to 2149 and 150 facilities with ids 3000 to 3149, two ranges that
 * must not meet, since favorites and lookups go by id alone. Speciality names are turned into id
 * texts first because doctorByHand expects them as the form sends them.
 */
const many = () => [
  ...manyDoctors.map(({ first_name, id, last_name, practices: [at], specialities }) => doctorByHand(id, {
    ...at!, first_name, last_name, practice_name: at!.name, specialities: specialtiesNamed(specialities).map((one) => String(one.id)),
  })),
  ...hundreds((index, first, last) => facilityByHand(3_000 + index, {
    ...practices.elmStreet, name: `${last} ${first} Clinic`, address_line_1: `${index + 1} Elm Street`, specialities: ['1'],
    facilityType: 1, provider_sub_type: 1,
  })),
]

interface Own {
  /**
   * Kept beside the marks because the status functions need both member and platform when a record
   * is built.
   */
  whose: Whose
  favorites: Set<number>
  /**
   * Starts with one id at most, the first of the member's providers.
   */
  primaryCare: Set<number>
  /** Providers ever marked as favorite or primary care. Only the first mark makes the app offer to connect their records. */
  connected: Set<number>
  /**
   * A removed entry is flagged and stays in the list, so that clinicianWith can still name it for
   * records that refer to it.
   */
  added: { record: ProviderRecord | FacilityRecord, isRemoved?: boolean }[]
}
/**
 * The callback builds the state that a member starts with; the other functions here take the marks
 * and entries from what this returns.
 */
export const ownOf = (platform: Platform, member: SampleMember) => platform.own(member, 'providers', (): Own => {
  // 'none' starts empty and 'all' takes the whole directory; with any other value, or none given,
  // the member gets the care team.
  const ids = (member.providers === 'none' ? [] : member.providers === 'all' ? providers : careTeam).map(({ id }) => id)
  const therapist = doctorByHand(901, {
    first_name: 'Nora', last_name: 'Quill', specialities: ['10', '102'], practice_name: 'Quill Counseling',
    address_line_1: '2112 11th Avenue South', city: 'Birmingham', state: 'AL', zipcode: '35205', phone: '+12055550171',
  })
  // Hundreds win over an entry by hand, so such a member doesn't get the therapist as well.
  // Whoever has neither starts without own entries.
  const added = member.hasHundreds ? many() : member.byHand?.includes('provider') ? [therapist] : []
  // Own entries start as favorites, but they are left out of the connected set, which begins with
  // providers of the directory alone. With no ids the primary care set is empty, too.
  return {
    whose: { member, platform },
    favorites: new Set([...ids, ...added.map(({ id }) => id)]), primaryCare: new Set(ids.slice(0, 1)),
    connected: new Set(ids), added: added.map((record) => ({ record })),
  }
})

/** What the member has added and not removed, with `favorite` as it is now. */
export const addedOf = ({ added, favorites }: Own): (ProviderRecord | FacilityRecord)[] =>
  added.filter(({ isRemoved }) => !isRemoved).map(({ record }) => ({ ...record, favorite: favorites.has(record.id) }))

/** A physician of the directory, or one whom the member has added. */
export function clinicianWith({ member, platform }: Whose, id: unknown) {
  // An id may come as a text, hence Number. Without an id this is NaN, which equals nothing, so
  // neither lookup finds anybody.
  const listed = providers.find((one) => one.id === Number(id))
  // The directory is asked first. Its entry is handed on as listed, which a member's own provider
  // doesn't have, so a caller can tell the two apart.
  if (listed) return { id: listed.id, full_name: nameOf({ provider: listed }), phone: listed.practices[0]!.phone, listed }
  // Removed entries are searched as well: a visit or a medicine that names a provider must still
  // find the name once the provider is gone.
  const own = ownOf(platform, member).added.find(({ record }) => record.id === Number(id))?.record
  // Facilities share this list but have no user, so the id of a facility gives undefined, just
  // like an unknown one.
  return own && 'user' in own ? { id: own.id, full_name: own.user.full_name, phone: own.user.phone } : undefined
}

// The directory's entries

const addressOf = ({ id: _id, name, miles: _miles, ...address }: Place & { miles: number }) =>
  ({ ...address, practice_location_name: name })
/**
 * Derived from the id, so a provider has the same figures in each answer. Id 23: 23 % 5 is 3, not
 * preferred; 23 % 7 is 2, so out of network and tier 2; the rating is 3.5 + 3 / 2 = 5, from 8 + 23
 * = 31 reviews. Ratings stay within 3.5 and 5.
 */
const marksOf = (id: number, { favorites }: Own) => ({
  favorite: favorites.has(id), hide_favorite_section: false, is_preferred: id % 5 === 1,
  network_type: id % 7 === 2 ? 'OON' : 'IN', benefit_tier: id % 7 === 2 ? 2 : 1,
  rating_data: { average_rating: 3.5 + id % 4 / 2, review_count: 8 + id % 60 },
})

/**
 * Needs at least one place, because phone and practice are read from the first. Marks and
 * connection status are read from the member's state at the time of the call, so a record should
 * be built anew after a change.
 */
function providerRecord(provider: SampleProvider, { miles, next, places }: Found, own: Own): ProviderRecord {
  const { first_name, id, last_name, npi, specialities } = provider
  const records = providerStatus(own.whose, id)
  // From 1990 to 2014. Id 21 gives 2011: residency from 2012 to 2015, and the text about the
  // physician then says 2015, too.
  const since = 1990 + id % 25
  // The first place alone can be booked, so the order in which places arrive matters.
  const locations = places.map((place, index): ProviderPracticeLocation => ({
    practice_location_id: place.id, practice: place.name, address: { ...addressOf(place), is_duplicate: false },
    practice_phone: place.phone, scheduling_phone_numbers: [place.phone], can_book_appointment: index === 0, miles: place.miles,
  }))
  // Every third id has a name suffix and a fellowship. Primary care follows from the specialities,
  // whereas pcp says whether this member has chosen the provider.
  return {
    ...marksOf(id, own), id, npi,
    user: {
      full_name: nameOf({ provider }), name_prefix: 'Dr.', first_name, middle_name: '', last_name,
      name_suffix: id % 3 ? '' : 'MD', qualification_codes: ['MD'], profile_pic: '', phone: places[0]!.phone,
    },
    specialities: specialtiesNamed(specialities), languages: provider.languages.map((long_name) => ({ long_name })),
    accepted_insurances: provider.insurances, practice_locations: locations, practice: places[0]!.name,
    pcp: own.primaryCare.has(id), is_pcp_restricted: false, can_toggle_pcp: specialities.includes(primaryCare),
    is_primary_care: specialities.includes(primaryCare), can_book_appointment: true,
    next_available_appointment: next?.toISOString(),
    accumulated_status: records.accumulated_status, any_un_authorized_location: records.if_unauthorized,
    is_connected: records.is_connected, is_mychart_enabled: records.is_mychart_enabled,
    med_school: 'Cahaba College of Medicine', med_school_end_year: since,
    residencies: [{ residency: { residency_program: practices.hospital.name }, residency_start_year: since + 1, residency_end_year: since + 4 }],
    internships: [{ display_name: practices.hospital.name, year: since + 1 }],
    fellowships: id % 3 ? [] : [`${specialities[0]}, ${practices.hospital.name}`], certifications: [`American Board of ${specialities[0]}`],
    about: `<p>“I take the time that a question needs.” ${first_name} ${last_name} has worked here since ${since + 4}.</p>`,
    show_to_others: true, has_medical_history: records.is_connected, miles,
  }
}

/**
 * Tuesday isn't in the list, so the shorter hours have no entry for it; the daily hours below add
 * it together with the weekend.
 */
const WEEKDAYS = ['monday', 'wednesday', 'thursday', 'friday']
/**
 * Each day gives two entries, which flatMap puts into one flat list for fromEntries: eight keys
 * for four days.
 */
const hours = Object.fromEntries(WEEKDAYS.flatMap((day) => [[`${day}_opening_time`, '08:00'], [`${day}_closing_time`, '17:00']]))
const daily = Object.fromEntries([...WEEKDAYS, 'tuesday', 'saturday', 'sunday']
  .flatMap((day) => [[`${day}_opening_time`, '08:00'], [`${day}_closing_time`, '20:00']]))

function facilityRecord(facility: SampleFacility, { miles, next, places }: Found, own: Own): FacilityRecord {
  const { code, id, name, phone, specialities, website } = facility
  const isUrgent = specialities.includes(urgentCare)
  const records = practiceStatus(own.whose, id)
  // Vaccination settings are looked up by the facility's id, not the place's. A facility without
  // them spreads undefined, which adds nothing, and its location_url stays undefined.
  const locations = places.map((place): FacilityPracticeLocation => ({
    ...addressOf(place), practice_location_id: place.id, name, place_id: String(place.id), scheduling_phone_numbers: [place.phone],
    scheduling_time: isUrgent ? daily : hours,
    extra_data: {
      parking_info: 'Parking behind the building is free for two hours.', services_offered: ['X-rays', 'Vaccinations', 'Stitches'],
    },
    vaccine_location_settings: { ...vaccinationSites[id], show_multiple_providers_slot: true },
    location_url: vaccinationSites[id] && '/documents/Directions.pdf', miles: place.miles,
  }))
  // Urgent care is tested before the laboratory, so a facility that is both counts as urgent care:
  // index 3, else 2 for a laboratory, else 0 for a clinic. Physicians are associated when one of
  // their practices has this facility's id.
  return {
    ...marksOf(id, own), id, alias: code, name, phone, image: '', icon_url: '', specialities: specialtiesNamed(specialities),
    accepted_insurances: facility.insurances, practice_locations: locations, can_book_appointment: isUrgent,
    next_available_appointment: next?.toISOString(), booking_url: website, is_lab: isLab(facility),
    parent_organization: isLab(facility) ? practices.hospital.id : undefined,
    provider_sub_type_name: subTypes.en![isUrgent ? 3 : isLab(facility) ? 2 : 0]!.name,
    mrc_status: records.mrc_status, if_unauthorized: records.if_unauthorized,
    is_connected: records.is_connected, is_mychart_enabled: records.is_mychart_enabled,
    has_associated_physicians: providers.some(({ practices: at }) => at.some((place) => place.id === id)),
    has_medical_history: false, show_to_others: true, miles,
  }
}

/**
 * A found entry holds either a provider or a facility, and the presence of the provider decides
 * which builder runs.
 */
export const recordOf = (found: Found, own: Own) =>
  found.provider ? providerRecord(found.provider, found, own) : facilityRecord(found.facility, found, own)

/** The search result for a record, from the directory or added by the member. */
export function resultOf(record: ProviderRecord | FacilityRecord): ProviderSearchResult {
  // Only physicians have a user, which tells the two kinds apart. Their locations nest the
  // address, while a facility's location is itself the address, so both are brought to one flat
  // form.
  const locations = 'user' in record
    ? record.practice_locations?.map(({ address, practice }) => ({ ...address, practice_name: practice }))
    : record.practice_locations?.map((place) => ({ ...place, practice_name: place.name }))
  const { can_book_appointment, favorite, id, is_preferred, miles, next_available_appointment } = record
  // An unknown distance counts as 9 miles and is therefore never the closest; neither is an entry
  // by hand, which is always 2 miles away.
  const common = {
    id, miles, favorite, is_preferred, next_available_appointment, is_client_provider: true, is_closest: (miles ?? 9) < 0.3,
    bookable: { online: can_book_appointment }, location_list: locations, nearest_address: locations?.[0],
    practice_locations: record.practice_locations?.map((place) => ({ ...place, id: place.practice_location_id, distance: place.miles })),
  }
  return 'user' in record
    ? { ...common, is_practice: false, result_object: record, pcp: record.pcp }
    : { ...common, is_practice: true, result_object: record, booking_url: record.booking_url }
}
