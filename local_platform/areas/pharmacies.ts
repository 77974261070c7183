/*
 * Answers pharmacy requests from a directory built in memory. The directory is copied into the
 * platform on first use, and beside it each member has a map from pharmacy id to favorite and
 * current marks. Handlers look a pharmacy up in the copy, read or change the member's map, and
 * join the two into the record they return. Being in the map is what makes a pharmacy a favorite,
 * and at most one entry is current.
 */
import type { Pharmacy, PharmacyEntry, PharmacySearchPage } from '@/modules/medications_pharmacies/pharmaciesService'
import { hundreds } from '../hundreds'
import type { SampleMember } from '../members'
import { Refusal } from '../platform'
import type { Asked, Handlers, Platform, Whose } from '../platform'
import { home, pharmacies } from '../world'
import type { Place } from '../world'
import { homeOf, profileOf } from './profile'

const PAGE_SIZE = 20
const NEW_YORK = { latitude: 40.7506, longitude: -73.9972 }
const MOBILE = { latitude: 30.6954, longitude: -88.0399 }
type Position = typeof NEW_YORK

// The directory

const recordOf = ({ phone, ...place }: Place): Pharmacy => ({
  ...place, phone: phone.slice(2), store_number: place.id < 600 ? '' : `#${place.id}`,
  open_24_hours: place.id % 7 === 0, open_hours: 'Mon to Sat, 8 AM to 9 PM',
})

/** One pharmacy in each street, further and further from the centre. */
const branches = (firstId: number, streets: string[], centre: Position, place: Pick<Place, 'city' | 'state' | 'zipcode'>) =>
  streets.map((street, index) => recordOf({
    id: firstId + index, name: `${street.replace(/ (Street|Avenue|Road|Lane)$/, '')} Pharmacy`,
    phone: `+1205555${1200 + firstId + index}`, address_line_1: `${120 + 37 * index} ${street}`, address_line_2: '', ...place,
    latitude: centre.latitude + Math.sin(index * 2.4) * (index + 2) * .006,
    longitude: centre.longitude + Math.cos(index * 2.4) * (index + 2) * .006,
  }))

/**
 * The id ranges must stay apart, because lookups take the first match and the members' maps are
 * keyed by id. The 41 Birmingham streets take 500 to 540, so they end below the 600 at which New
 * York begins and `recordOf` starts to give store numbers.
 */
const directory: Pharmacy[] = [
  ...pharmacies.map(recordOf),
  ...branches(500, [
    'Avondale Street', 'Beacon Road', 'Birch Avenue', 'Canal Street', 'Cahaba Road', 'Chestnut Street', 'Clairmont Avenue',
    'Cobb Lane', 'Crescent Avenue', 'Dogwood Lane', 'Eastwood Road', 'Fairview Avenue', 'Forest Avenue', 'Foundry Street',
    'Glen Iris Road', 'Grant Street', 'Greenway Road', 'Hawthorne Street', 'Highland Avenue', 'Hillside Road', 'Ivy Lane',
    'Jasper Road', 'Kingfisher Lane', 'Lakeview Avenue', 'Laurel Street', 'Linden Avenue', 'Magnolia Avenue', 'Maple Street',
    'Market Street', 'Meadow Lane', 'Mill Road', 'Oak Hill Road', 'Orchard Street', 'Park Avenue', 'Pine Street', 'Quarry Road',
    'Ridge Road', 'River Street', 'Station Street', 'Sycamore Lane', 'Willow Avenue',
  ], home, { city: 'Birmingham', state: 'AL', zipcode: '35209' }),
  ...branches(600, ['8th Avenue', '9th Avenue', 'Canal Row', 'Chelsea Street', 'Hudson Lane', 'Library Street'], NEW_YORK, {
    city: 'New York', state: 'NY', zipcode: '10001',
  }),
  // Far from everybody else, for the member with hundreds of everything
  ...branches(5_000, hundreds((_index, _first, last) => `${last} Street`), MOBILE, { city: 'Mobile', state: 'AL', zipcode: '36602' }),
]
/**
 * The copy lets `pharmacies_add` push new records without changing the module's own `directory`,
 * which `own` also reads.
 */
const all = ({ kept }: Platform) => (kept.pharmacies ??= [...directory]) as Pharmacy[]

const MILES_IN_A_DEGREE = 69
/**
 * Treats the earth as flat, which is close enough for sorting and for a distance limit. A degree
 * of longitude shrinks away from the equator, hence the cosine: at latitude 60 one degree east
 * counts as 34.5 miles, one degree north as 69.
 */
function milesBetween(from: Position, { latitude, longitude }: Pharmacy) {
  const north = latitude! - from.latitude
  const east = (longitude! - from.longitude) * Math.cos(from.latitude * Math.PI / 180)
  return Math.hypot(north, east) * MILES_IN_A_DEGREE
}

// The member's own

const own = (platform: Platform, member: SampleMember) => platform.own(member, 'pharmacies', () => new Map(
  member.medicines === 'unknown' ? []
    : (member.hasHundreds ? directory.filter(({ city }) => city === 'Mobile') : pharmacies.slice(0, 2))
      .map(({ id }, index) => [id, { favorite: true, current: index === 0 && member.virtualVisits !== 'unprepared' }])))
/**
 * False for a member whose medicines are unknown, as the map starts empty, and for an unprepared
 * one, whose two favorites both start without the current mark.
 */
export const hasCurrentPharmacy = ({ member, platform }: Whose) =>
  [...own(platform, member).values()].some(({ current }) => current)

/**
 * `favorite` comes from the presence of an entry, not from the flag inside it, so removing a
 * favorite means deleting the entry.
 */
const shown = (platform: Platform, member: SampleMember, pharmacy: Pharmacy): Pharmacy => {
  const member_pharmacy = own(platform, member).get(pharmacy.id)
  return { ...pharmacy, favorite: !!member_pharmacy, member_pharmacy }
}

/**
 * Ids may come as text from a path or a body, so they are turned into numbers before comparing.
 * Gives undefined for an unknown id, where `find` refuses with a 404.
 */
export const pharmacyWith = (platform: Platform, id: unknown) => all(platform).find((one) => one.id === Number(id))
function find(platform: Platform, id: unknown) {
  const pharmacy = pharmacyWith(platform, id)
  if (!pharmacy) throw new Refusal(404, { detail: 'Not found.' })
  return pharmacy
}

/**
 * Each word must occur somewhere in the name, street, city or zipcode, in any order and also as
 * part of a longer word: "35209 pine" finds Pine Pharmacy in Birmingham. An empty text splits into
 * one empty word, which every pharmacy contains, so a search without words keeps them all.
 */
const hasWords = (pharmacy: Pharmacy, text = '') => {
  const { name, address_line_1, city, zipcode } = pharmacy
  const written = [name, address_line_1, city, zipcode].join(' ').toLowerCase()
  return text.toLowerCase().split(/\s+/).every((word) => written.includes(word))
}
/**
 * A zipcode wins over coordinates, and coordinates over the member's address. Zipcodes are not
 * looked up: 10001 starts with 100 and gives New York, any other gives `home`.
 */
const placeOf = ({ member, query: { latitude, longitude, zipcode } }: Asked): Position => {
  if (zipcode) return zipcode.startsWith('100') ? NEW_YORK : home
  return latitude && longitude ? { latitude: Number(latitude), longitude: Number(longitude) } : homeOf(member)
}

export const pharmacyHandlers: Handlers = {
  'pharmacies.base': {
    // With an id this is one pharmacy, favorite or not; without one it is the member's favorites
    // in the order they were added.
    GET: ({ ids: [id], member, platform }) => id
      ? shown(platform, member, find(platform, id))
      : [...own(platform, member).keys()].map((own) => shown(platform, member, find(platform, own))),
  },
  'pharmacies.favorite': {
    POST: ({ body, ids: [id], member, platform }) => {
      const mine = own(platform, member)
      // An unknown id is refused here, before anything changes. The id of the found record is used
      // from now on, because the map's keys are numbers and a textual id would miss them.
      const { id: chosen } = find(platform, id)
      // Removing the current pharmacy leaves the member with none; no other takes its place.
      if (body.removeItem) return void mine.delete(chosen)
      // Clearing the mark everywhere first keeps a single current pharmacy, the one set next.
      for (const pharmacy of mine.values()) pharmacy.current = false
      mine.set(chosen, { favorite: true, current: true })
    },
  },
  pharmacies_search: {
    GET: (asked): PharmacySearchPage => {
      const { member, platform, query } = asked
      const from = placeOf(asked)
      const page = Number(query.page ?? 1)
      // Distance is worked out for the whole directory first, since both the filter and the sort
      // need it. Without a `distance` in the query the limit is 100 miles.
      const found = all(platform).map((pharmacy) => ({ ...shown(platform, member, pharmacy), miles: milesBetween(from, pharmacy) }))
        .filter((pharmacy) => hasWords(pharmacy, query.search)
          // Favorites show at any distance.
          && (query.favorite ? pharmacy.favorite : pharmacy.miles <= Number(query.distance ?? 100))
          && (!query.filter_member_state || pharmacy.state === (profileOf(member).state || home.state)))
        .sort((a, b) => a.miles - b.miles)
      // `count` is the number found before paging. With 41 found, page 2 holds the 21st to 40th
      // and points to page 3, as 41 is more than 40; page 3 holds the last one and has no next.
      return {
        results: found.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE), count: found.length,
        next: found.length > page * PAGE_SIZE ? `?page=${page + 1}` : null, previous: page > 1 ? `?page=${page - 1}` : null,
      }
    },
  },
  pharmacies_typeahead: { GET: ({ platform, query }) => all(platform).filter((one) => hasWords(one, query.search)).slice(0, 8) },
  pharmacies_match: {
    GET: ({ platform, query }) => all(platform).filter((one) => one.phone === query.phone || hasWords(one, query.name)).slice(0, 3),
  },
  pharmacies_add: {
    POST: ({ body, member, platform }) => {
      const { pharmacy_id, ...entry } = body
      // `home` fills in whatever the entry leaves out, such as the coordinates that `milesBetween`
      // needs. The new id comes last so that nothing in the entry can replace it.
      const pharmacy = pharmacy_id
        ? find(platform, pharmacy_id) : { ...home, ...entry as PharmacyEntry, id: platform.newId() }
      if (!pharmacy_id) all(platform).push(pharmacy)
      const mine = own(platform, member)
      // An existing entry is left alone, or adding the current pharmacy again would take its mark
      // away. Unlike `pharmacies.favorite`, adding does not make a pharmacy current.
      if (!mine.has(pharmacy.id)) mine.set(pharmacy.id, { favorite: true, current: false })
      return shown(platform, member, pharmacy)
    },
  },
  valdate_phonenumber: {
    // Numbers ending in 00 are refused so that the form's error can be seen; others pass with an
    // empty answer.
    POST: ({ body }) => {
      if (String(body.phone).endsWith('00')) throw new Refusal(400, { data: { phone: ['Enter a valid phone number.'] } })
    },
  },
}
