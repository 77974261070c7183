/*
 * Turns the provider, facility and search records of the platform into what a profile shows:
 * opening hours, names, location cards, care flags, nearby providers and the connection status.
 * The functions keep no state; the same record gives the same result for a given edition, language
 * and client setting. The names share one helper that joins the parts, and the care checks share
 * one look through the specialities. The result of statusIn is what recordsOfProfile works from.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { recordsOf } from '@/core/rest/recordsOf'
import type { ClientFeatures } from '@/core/settings/records'
import { isCalled } from '@/core/texts/isCalled'
import { translate } from '@/core/texts/texts'
import { convertTimeToNonMilitaryFormat } from '@/shared/commonUtils/dates/convertTimeToNonMilitaryFormat'
import type { CardLocation } from '@/shared/doctor_card/providerCardDetails'
import { toTitleCase } from '@/shared/filters/toTitleCase'
import type {
  FacilityPracticeLocation, FacilityRecord, HybridDetail, NearbyProvider, ProviderRecord, ProviderSearchResult, ProviderUser,
} from '@/shared/records/providerRecords'
import { specialitiesOf, wholeMiles } from '../find_a_doctor/careResult'
import type { MrcStatus } from '../recordConnections'

const { daysOfAWeek, regexPatterns: { matchNnumber }, specialities: { covidFlu, emergencyCare, urgentCare } } = OV_CONSTANTS
export const EVENT = 'Providers - Care Provider Profile - '

type AnyRecord = HybridDetail<ProviderRecord> | HybridDetail<FacilityRecord>

/** Opening hours by line. Consecutive days with the same hours share one. */
export function operationHours(times: FacilityPracticeLocation['scheduling_time'] = {}): { day: string, time: string }[] {
  // `at` is the index of the last day that a line covers, which is how the next day can tell
  // whether it follows directly.
  const rows: { from: string, to: string, at: number, time: string }[] = []
  daysOfAWeek.forEach((day, at) => {
    const [opens, closes] = ['opening', 'closing'].map((end) => times?.[`${day.toLowerCase()}_${end}_time`])
    // A day without both times gets no line and leaves a gap in the indexes. If days 0 and 2 have
    // the same hours and day 1 has none, that gives two lines, not one range over the closed day.
    if (!opens || !closes) return
    const time = `${convertTimeToNonMilitaryFormat(opens)} - ${convertTimeToNonMilitaryFormat(closes)}`
    const last = rows.at(-1)
    // Days 0, 1 and 2 with equal hours end as one line: day 0 adds it, days 1 and 2 each move `to`
    // and `at` on. The last day of the week is not joined with the first.
    if (last?.at === at - 1 && last.time === time) Object.assign(last, { to: day, at })
    else rows.push({ from: day, to: day, at, time })
  })
  return rows.map(({ from, time, to }) => ({
    day: from === to ? translate(from) : `${translate(from)} ${translate('to')} ${translate(to)}`, time,
  }))
}

/** Some practice names end with a phone number. */
const withoutNumber = (name?: string) => name?.replace(new RegExp(matchNnumber), '').trim()

/**
 * `full_name` is used when all four parts are empty, so a single known part is enough to suppress
 * it.
 */
const fullName = ({ first_name, full_name, last_name, middle_name, name_prefix }: ProviderUser) =>
  [name_prefix, first_name, middle_name, last_name].filter(Boolean).join(' ') || full_name
export function providerName(user: ProviderUser) {
  // Velmont puts the qualification codes after a comma and leaves out the suffix, as in "Ben
  // Marsh, MD,RN". Elsewhere the suffix follows in capitals after a space.
  if (isVelmont()) return [fullName(user), user.qualification_codes?.join(',')].filter(Boolean).join(', ')
  return [fullName(user), user.name_suffix?.toUpperCase()].filter(Boolean).join(' ')
}
/** The name as the first search writes it in every edition: "Ben Marsh, Jr.", not "Ben Marsh JR.". */
export const nameWithTitle = (user: ProviderUser) => [fullName(user), user.name_suffix].filter(Boolean).join(', ')

/**
 * The order of the spreads matters: a location's own fields win over those of its address, and
 * `name` and `distance` win over both. A practice name that is empty once its number is gone falls
 * back to the address's name.
 */
export const providerLocations = ({ practice_locations }: HybridDetail<ProviderRecord>): CardLocation[] =>
  recordsOf(practice_locations).map(({ address, miles, practice, ...location }) => ({
    ...address, ...location, name: withoutNumber(practice) || address?.practice_location_name,
    distance: wholeMiles(miles),
  }))

const hasSpeciality = ({ specialities }: AnyRecord, wanted: string) =>
  recordsOf(specialities).some(({ name }) => isCalled(name, wanted))
export const isForAdultVaccines = (record: AnyRecord) => hasSpeciality(record, covidFlu)
/** Urgent and emergency care that the client doesn't offer count as ordinary facilities. */
export const careOf = (facility: HybridDetail<FacilityRecord>, offered: ClientFeatures['care_provider_settings']) => ({
  isUrgentCare: facility.name.includes(urgentCare) || (hasSpeciality(facility, urgentCare) && !!offered?.urgent_care?.enabled),
  isEmergencyCare: hasSpeciality(facility, emergencyCare) && !!offered?.emergency_care?.enabled,
})

/** The locations that the provider-search service knows. If it knows none, all locations without duplicates. */
export function facilityLocations({ practice_locations }: HybridDetail<FacilityRecord>, isOnePlace: boolean): FacilityPracticeLocation[] {
  const all = recordsOf(practice_locations)
  const known = all.filter(({ is_alias_present }) => is_alias_present)
  // Duplicates are dropped only in the fallback; locations that the service knows are all kept,
  // whatever their duplicate mark says.
  const listed = known.length ? known : all.filter(({ is_duplicate }) => !is_duplicate)
  return isOnePlace ? listed.slice(0, 1) : listed
}

/**
 * Returning an empty list from flatMap drops an entry, here practices and results without a user,
 * so the output can be shorter than the input.
 */
export const nearbyProviders = (results: ProviderSearchResult[]): NearbyProvider[] => results.flatMap((one) => {
  if (one.is_practice || !one.result_object?.user) return []
  // The prefix is blanked before the name is joined, and the suffix follows in capitals after a
  // comma, as in "Lena Ortiz, JR".
  const { id, user } = one.result_object
  return {
    id, name: [toTitleCase(fullName({ ...user, name_prefix: '' })), user.name_suffix?.toUpperCase()].filter(Boolean).join(', '),
    image: user.profile_pic ?? undefined, specialities: specialitiesOf(one.result_object).desg || translate('Physician'),
  }
})

/** Whether the member's medical records at this provider are connected, read from the provider's entry. */
export const statusIn = (record: AnyRecord): MrcStatus => {
  // Providers carry `accumulated_status` and facilities `mrc_status`. The cast lets one function
  // read both; the one that a record lacks stays undefined.
  const { accumulated_status, any_un_authorized_location, if_unauthorized, is_connected, is_mychart_enabled, mrc_status } =
    record as Partial<ProviderRecord & FacilityRecord>
  // A missing flag for unauthorized locations counts as authorized. The fixed `is_supported` and
  // `no_portal` mean that getRecords, given this status, doesn't take the way for unsupported
  // portals.
  return {
    accumulated_status, mrc_status, if_unauthorized, is_connected: !!is_connected, is_mychart_enabled: !!is_mychart_enabled,
    // One entry stands for all locations.
    location_mrc_support_map: [{ is_authorized: !any_un_authorized_location, is_supported: true, no_portal: false }],
  }
}
