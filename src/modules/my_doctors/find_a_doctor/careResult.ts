/*
 * Turns search hits from two sources, the platform's own search and the provider-search service,
 * into one shape that cards and the map can show. platformResult and serviceResult take a record
 * with the same CardContext and keep that record beside the details they derive. mapPlaces then
 * groups the finished results by the coordinates in their points and picks the name, icon and
 * picture of a pin. Rights and edition are asked while a result is built, so its booking flags
 * reflect that moment.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { recordsOf } from '@/core/rest/recordsOf'
import { isCalled } from '@/core/texts/isCalled'
import { translate } from '@/core/texts/texts'
import { getTiersData } from '@/shared/commonUtils/care/getTiersData'
import { roundOffDistance } from '@/shared/commonUtils/text/roundOffDistance'
import { startsOf } from '@/shared/doctor_card/freeTimes'
import type { CardLocation, ProviderCardDetails } from '@/shared/doctor_card/providerCardDetails'
import type { Position, ProviderSearchResult, ProviderUser, Speciality } from '@/shared/records/providerRecords'
import type { PssLocation, PssProviderResult } from '@/shared/records/providerSearch'
import { EMERGENCY_IN_SERVICE } from './searchForm'

const { FACILITY_ALIAS_PREFIX, specialities: { emergencyCare, urgentCare } } = OV_CONSTANTS
const EMERGENCY = [EMERGENCY_IN_SERVICE, 'ER Indicator']
/** Placeholder for the partner's booking page, whose address is in the facility's record. */
export const PARTNER_PAGE = 'use-urgent-care-url-hack'

/**
 * The builders below fill either platform or service, so the one that is present tells which
 * search the record came from.
 */
export interface CareResult {
  /**
   * Platform keys carry a prefix, since a facility and a provider may both have id 7: 'facility-7'
   * and 'provider-7'. Service keys are the bare id.
   */
  key: string
  isFacility: boolean
  details: ProviderCardDetails
  /** Positions of its pins on the map. */
  points: Position[]
  /** Distance of its nearest location. */
  miles?: number | null
  /** The record from the platform's own search. */
  platform?: ProviderSearchResult
  /** The record from the provider-search service. */
  service?: PssProviderResult
  /** The record is damaged, so a notice shows in its place. */
  isUnreadable?: true
}

/** What the cards need to know about the search. */
export interface CardContext {
  locationText: string
  isSelfPay?: boolean
  /** All results are favorites, whichever engine found them. */
  areFavorites?: boolean
  /** In a search for vaccinations, no facility counts as urgent or emergency care. */
  isForVaccination?: boolean
  isUrgentCareBookingDisabled?: boolean
  showsTiers?: boolean
}

/**
 * full_name stands in when the parts are all empty; a single part is enough to keep it out.
 */
const fullName = ({ first_name, full_name, last_name, middle_name, name_prefix, name_suffix }: ProviderUser) =>
  [name_prefix, first_name, middle_name, last_name, name_suffix?.toUpperCase()].filter(Boolean).join(' ') || full_name
export const wholeMiles = (distance?: number | null) => typeof distance === 'number' ? roundOffDistance(distance) : undefined
/** `desg` has all specialities in one line, `speciality` the main one. */
export function specialitiesOf({ specialities }: { specialities?: Speciality[] | null }) {
  const all = recordsOf(specialities)
  // The text for desg is built before sort reorders the array in place. With Cardiology (id 9) and
  // Allergy (id 4), desg is 'Cardiology, Allergy' and speciality is 'Allergy', the lowest id.
  return { desg: all.map(({ name }) => name).join(', '), speciality: all.sort((a, b) => a.id - b.id)[0]?.name ?? '' }
}

/** Some results have the id outside `result_object`. */
export const idOf = ({ id, result_object }: ProviderSearchResult) => id ?? result_object.id

export function platformResult(result: ProviderSearchResult, context: CardContext): CareResult {
  const { is_practice: isFacility, result_object: record } = result
  const user = result.is_practice ? undefined : result.result_object.user
  const isFor = (care: string) => !context.isForVaccination && recordsOf(record.specialities).some(({ name }) => isCalled(name, care))
  const points = recordsOf(result.location_list)
  const locations = recordsOf(result.practice_locations)
  // Fields of nearest_address win over those of the first point, which supplies the others.
  // Booking needs three things at once: no self-pay, a record that allows it and the right to
  // change 'scheduling'.
  return {
    key: `${isFacility ? 'facility' : 'provider'}-${record.id}`, isFacility, platform: result, points, miles: result.miles,
    details: {
      id: idOf(result), isFacility, favorite: context.areFavorites || result.favorite,
      npi: result.is_practice ? undefined : result.result_object.npi,
      name: result.is_practice ? result.result_object.name : fullName(result.result_object.user),
      ...specialitiesOf(record), profileImage: user?.profile_pic, providerPhone: user?.phone,
      isPrimaryCare: !!(result.pcp ?? (!result.is_practice && result.result_object.pcp)), isUrgentCare: isFor(urgentCare), isEmergencyCare: isFor(emergencyCare),
      vaccineSettings: context.isForVaccination ? locations[0]?.vaccine_location_settings : undefined,
      logo: result.is_preferred, ratingData: record.rating_data,
      address: { ...points[0], ...result.nearest_address },
      practiceLocations: locations.map((location): CardLocation => ({ ...location, distance: wholeMiles(location.distance) })),
      distance: wholeMiles(result.miles), locationText: context.locationText,
      nextAvailableAppointment: result.next_available_appointment, bookable: result.bookable, bookingUrl: result.booking_url,
      canBookAppointment: !context.isSelfPay && !!record.can_book_appointment && mayChange('scheduling'),
    },
  }
}

/**
 * A Set keeps the first occurrence, so the order stays: 'MD', null, 'MD', 'PhD' become 'MD, PhD'.
 */
const distinct = (names: (string | null | undefined)[]) => [...new Set(names.filter(Boolean))].join(', ')

function cardLocation({ address, distanceInMiles, position, telecom }: PssLocation): CardLocation {
  const [address_line_1, address_line_2] = address?.line ?? []
  return {
    name: address?.name ?? undefined, practice_name: address?.name ?? undefined, address_line_1, address_line_2,
    city: address?.city ?? undefined, state: address?.state ?? undefined, zipcode: address?.postalCode ?? undefined,
    latitude: position?.lat, longitude: position?.lon, distance: wholeMiles(distanceInMiles),
    phone: recordsOf(telecom).find(({ system, value }) => system === 'phone' && value)?.value,
  }
}

export function serviceResult(result: PssProviderResult, context: CardContext): CareResult {
  const { bookable, content, qualification } = result
  const id = String(result.id)
  const isFacility = result.type === 'practice'
  const location = recordsOf(result.location)
  const specialty = recordsOf(result.specialty)
  const locations = location.map(cardLocation)
  // Falsy distances are left out: of 4.2, null and 1.4 the least is 1.4, at index 2. If none
  // remains, Math.min returns Infinity, findIndex gives -1 and locations[-1] is undefined, so the
  // result has no miles and the address falls back to the first location.
  const miles = Math.min(...location.flatMap(({ distanceInMiles }) => distanceInMiles || []))
  const nearest = location.findIndex(({ distanceInMiles }) => distanceInMiles === miles)
  // Aliases are kept out of the names shown, but isFor below still matches them, so a facility can
  // count as urgent care by an alias.
  const names = specialty.flatMap(({ display, system }) => display && system !== 'alias' ? display : [])
  const isFor = (...care: string[]) => isFacility && specialty.some(({ display }) => isCalled(display, ...care))
  const isUrgentCare = isFor(urgentCare)
  const [name] = recordsOf(result.name)
  const [photo] = recordsOf(result.photo)
  // Given names 'Lena' and 'M' with the family name 'Ortiz' make 'Lena Ortiz'; the distinct
  // qualifications are added below. Without a usable name the card shows content instead.
  const person = name && [name.given?.[0], name.family].filter(Boolean).join(' ')
  const { network_type, tier } = getTiersData(result)
  // Points without finite coordinates are dropped, as mapPlaces builds its keys from them. Urgent
  // care counts as bookable online even if bookable.online isn't set, though the right to change
  // 'scheduling' is still required.
  return {
    key: id, isFacility, service: result, miles: locations[nearest] && miles,
    points: locations.filter(({ latitude, longitude }) => Number.isFinite(latitude) && Number.isFinite(longitude)),
    details: {
      isFacility, npi: result.npi ?? undefined, alias: id.replace(FACILITY_ALIAS_PREFIX, ''),
      name: person ? [person, distinct(qualification?.map((one) => one?.display) ?? [])].filter(Boolean).join(', ') : content ?? '',
      desg: distinct(names), speciality: names[0] ?? '',
      profileImage: photo?.url === 'null' ? undefined : photo?.url,
      address: locations[nearest] ?? locations[0], practiceLocations: locations, distance: locations[nearest]?.distance,
      locationText: context.locationText, favorite: context.areFavorites || !!result.patients_favorite,
      isPrimaryCare: !!result.pcp, isUrgentCare, isEmergencyCare: isFor(...EMERGENCY),
      is_telehealth: !!content?.includes('Telehealth'), logo: true,
      show_tiers_data: context.showsTiers, benefit_tier: tier, network_type,
      canBookAppointment: !context.isSelfPay && isVelmont() && !!bookable?.online && mayChange('scheduling'),
      canBookCall: isVelmont() && !!location[0]?.telecom,
      nextAvailableAppointment: startsOf(result)[0],
      bookable, bookingUrl: isUrgentCare ? PARTNER_PAGE : undefined,
      isBookableOnline: (!!bookable?.online || isUrgentCare) && mayChange('scheduling'),
      canBookUrgentCareAppointment: !context.isUrgentCareBookingDisabled,
      phone: result.phone ?? undefined,
    },
  }
}

/** The picture for the facility's kind, if there is one. */
function pictureOf({ details, platform }: CareResult) {
  // Service results have no platform record and so get no picture, nor do practices without a sub
  // type.
  if (!platform?.is_practice || !platform.result_object.provider_sub_type) return undefined
  const { favorited_icon_url, icon_url } = platform.result_object
  return (details.favorite && favorited_icon_url) || icon_url || undefined
}
function iconOf(results: CareResult[]) {
  const [{ isFacility }, ...others] = results as [CareResult, ...CareResult[]]
  // Outside Velmont a shared pin shows the stethoscope even for two facilities. In Velmont a mix
  // gets 'icon-wellness' and a uniform group the icon of its kind.
  if (others.length && !isVelmont()) return 'icon-stethoscope'
  if (others.some((one) => one.isFacility !== isFacility)) return 'icon-wellness'
  return isFacility ? 'icon-location-building' : 'icon-stethoscope'
}

/** Groups the results by pin: those at one point share a pin. */
export function mapPlaces(results: CareResult[]) {
  const groups = new Map<string, { point: Position, results: CareResult[] }>()
  for (const result of results) {
    for (const point of result.points) {
      // Coordinates must be exactly equal to meet: 33.5 and 33.5001 make two pins. The key becomes
      // the id of the place, such as '-86.8_33.5'.
      const key = `${point.longitude}_${point.latitude}`
      const group = groups.get(key) ?? { point, results: [] }
      // A result with two locations at one point is counted once.
      if (!group.results.includes(result)) group.results.push(result)
      groups.set(key, group)
    }
  }
  // A Map keeps insertion order, so pins follow the order of the results. Picture and favorite
  // mark are left to pins with a single result.
  return [...groups].map(([id, { point, results: here }]) => ({
    id, results: here, latitude: point.latitude!, longitude: point.longitude!,
    name: here.length > 1
      ? translate('[[count]] providers at this location', { count: here.length }) : here[0]!.details.name,
    count: here.length > 1 ? here.length : undefined,
    icon: iconOf(here), picture: here.length > 1 ? undefined : pictureOf(here[0]!),
    isFavorite: here.length === 1 && !!here[0]!.details.favorite && !isVelmont(),
  }))
}
