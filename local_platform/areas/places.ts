/*
 * Serves hospitals, the amenities inside them and their valets, all built once from three
 * practices when the module loads. Lists, details, indoor maps and a saved parking spot are
 * answered from these shared arrays, which must not be changed by a request. What belongs to a
 * member, the set of favorite place ids and the parking spot, is kept through `platform.own`. The
 * details number a place by its position in the joined arrays, and the favorite handler takes that
 * number back.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { IndoorMapDetails, Place, PlaceGroup, PlaceSearchAnswer, SavedParking } from '@/modules/gozio/placeRecords'
import type { PlaceDetail } from '@/modules/gozio/placeDetail'
import { Refusal, wordFor } from '../platform'
import type { Asked, Handlers } from '../platform'
import { practices } from '../world'
import { pictureAddress } from './files'

const { CONTACT_TYPE, GROUPING_IDS, LOCATION_CATEGORY, PLACE_LOCATION_TYPE, SORT_OPTIONS } = OV_CONSTANTS
const PAGE = 25

/**
 * The first site is special: its hospital has no distance, and its link is the wrapped one.
 */
const sites = [practices.hospital, practices.heartCenter, practices.urgentCare]
const siteOf = (index: number) => sites[index % sites.length]!
/**
 * Seven entries, one for each day, where an open day is a list of ranges. Hospitals have `true`
 * for all seven instead.
 */
const weekdays = [false, ...Array.from({ length: 5 }, () => [[800, 1730]]), [[900, 1200]]] as Place['hours']

const AMENITIES = ['Garden Café', 'Gift Shop', 'Chapel', 'Cash Machine', 'Water Fountain']
/**
 * Names repeat every five places and sites every three, so each amenity turns up at each site.
 * Index 7 becomes `inside-8`, "Chapel 2", at the heart center, with distance 3.1.
 */
const inside = Array.from({ length: 60 }, (_, index): Place => {
  const { address_line_1, city, name, state, zipcode } = siteOf(index)
  return {
    place_id: `inside-${index + 1}`, name: `${AMENITIES[index % AMENITIES.length]} ${Math.floor(index / AMENITIES.length) + 1}`,
    address_line_1, city, state, zipcode, distance: Number((1 + index * 0.3).toFixed(2)), hours: weekdays, parent_site: { name },
  }
})
/**
 * Each hospital names itself as its parent site, because `detail` finds the site of any place
 * through that name. `inside` has to exist by now, as the first two amenities of each site become
 * its children.
 */
const hospitals = sites.map(({ address_line_1, city, id, name, state, zipcode }, index): Place => ({
  place_id: String(id), name, address_line_1, city, state, zipcode, image: pictureAddress(name), parent_site: { name },
  distance: index ? (2 + index).toFixed(2) : null, hours: Array(7).fill(true),
  child_sites: inside.filter(({ parent_site }) => parent_site!.name === name).slice(0, 2).map(({ name: own, place_id }) => ({ name: own, place_id })),
  // The first link is wrapped in another URL, as the partner sends it.
  external_url: index ? `https://spots.example/${id}` : `https://links.example/?url=${encodeURIComponent(`https://spots.example/${id}`)}`,
}))
const valets = hospitals.map((place, index): Place => ({ ...place, place_id: `valet-${index + 1}`, name: `Valet at ${place.name}`, child_sites: [] }))

/**
 * The ids here come back as `grouping_id` in `list`. `text_raw` stays as it is, while
 * `display_text` goes through `wordFor` for each request.
 */
const groups: PlaceGroup[] = [
  { category: 'Campuses', display_text: 'Hospitals', text_raw: 'Hospitals', location_category: LOCATION_CATEGORY.HOSPITAL },
  { category: 'On Campus', display_text: 'Amenities', text_raw: 'Amenities', grouping_id: GROUPING_IDS.Amenities },
  { category: 'On Campus', display_text: 'Valet', text_raw: 'Valet', grouping_id: GROUPING_IDS.Valet },
]

function list({ member, platform, query }: Asked): PlaceSearchAnswer {
  const { grouping_id, is_favorite, page = '1', page_size, search = '', sort } = query
  const marked = platform.own(member, 'places', () => new Set<string>())
  // A known grouping decides the candidates. Otherwise a search or a wish for favorites widens the
  // list from the hospitals to the amenities too.
  const all = grouping_id === GROUPING_IDS.Amenities ? inside
    : grouping_id === GROUPING_IDS.Valet ? valets : search || is_favorite ? [...hospitals, ...inside] : hospitals
  const found = all.filter(({ name, place_id }) =>
    name.toLowerCase().includes(search.toLowerCase()) && (is_favorite !== 'true' || marked.has(place_id)))
  // Sorting in place is fine here only because `filter` has made a new array; sorting `all` would
  // reorder the shared places and with them the numbers given out by `detail`.
  if (sort === SORT_OPTIONS.ALPHABET) found.sort((a, b) => a.name.localeCompare(b.name))
  const size = Number(page_size ?? PAGE)
  const start = (Number(page) - 1) * size
  // With 60 amenities and the usual 25 on a page, page 2 ends at 50 and has a next one; page 3
  // starts at 50, holds ten and has none.
  return { count: found.length, next: start + size < found.length ? `?page=${Number(page) + 1}` : null, results: found.slice(start, start + size) }
}

function detail({ ids: [id], member, platform }: Asked): PlaceDetail {
  // The order of the three arrays must be the same as in `place_detail.favorite`. With three
  // hospitals and 60 amenities, `inside-1` gets id 4 and `valet-1` gets id 64. An unknown place
  // gives index -1, so no place and a 404.
  const index = [...hospitals, ...inside, ...valets].findIndex(({ place_id }) => place_id === id)
  const place = [...hospitals, ...inside, ...valets][index]
  if (!place) throw new Refusal(404, { detail: 'Not found.' })
  const site = sites.find(({ name }) => name === place.parent_site!.name)!
  const isHospital = index < hospitals.length
  // The fields after the spread replace those of the place. A missing distance is null, which
  // becomes 0 and then undefined, and the parent site's name gives way to a fixed id, so the site
  // has to be found before.
  return {
    ...place, id: index + 1, distance: Number(place.distance) || undefined,
    description: `<p>${place.name} has step-free entrances on both sides.</p><p><b>Parking:</b> Deck B. The first two hours are free.</p>`,
    media: ['Entrance', 'Hall', 'Garden'].map((name) => ({ image: pictureAddress(`${site.name}: ${name}`) })),
    contacts: [
      { label: 'Front Desk', contact: `tel:${site.phone}`, contact_type: CONTACT_TYPE.PHONE },
      { label: 'More Information', contact: 'https://hospital.example/', contact_type: CONTACT_TYPE.WEBSITE },
      ...isHospital ? [{ label: 'SAVE MY SPOT', contact: place.external_url!, contact_type: CONTACT_TYPE.WEBSITE }] : [],
    ],
    locations: [{ latitude: site.latitude, longitude: site.longitude, location_type: PLACE_LOCATION_TYPE.BOTH }],
    parent_site: { place_id: 'lakeview' }, has_indoor_navigation: isHospital, is_map_enabled: true, has_amenities: isHospital,
    is_favorite: platform.own(member, 'places', () => new Set<string>()).has(id!),
  }
}

/**
 * The spot sits inside an object so that it can be set and deleted while the member's holder stays
 * the same.
 */
const parkingOf = ({ member, platform }: Asked) => platform.own(member, 'parking', (): { spot?: SavedParking } => ({}))

export const places: Handlers = {
  place_list: { GET: list },
  place_group_list: { GET: (asked) => groups.map((group) => ({ ...group, display_text: wordFor(asked, group.display_text) })) },
  'place_detail.base': { GET: detail },
  'place_detail.favorite': {
    PUT: ({ ids: [id], member, platform }) => {
      // `id` is the number from `detail`, one more than the position, and not the `place_id` that
      // the set holds.
      const { place_id } = [...hospitals, ...inside, ...valets][Number(id) - 1]!
      const marked = platform.own(member, 'places', () => new Set<string>())
      // `delete` tells whether the place was marked, so the same request marks it and, sent again,
      // unmarks it.
      if (!marked.delete(place_id)) marked.add(place_id)
    },
  },
  'places.indoor_map': {
    GET: ({ ids: [id] }): IndoorMapDetails => {
      // An id that is no site's, such as that of an amenity, gets the hospital's map, but is still
      // returned as the default place.
      const site = sites.find((one) => String(one.id) === id) ?? practices.hospital
      return {
        name: site.name, places_json: JSON.stringify([{ id }]), default_place_id: id!, parent_site_id: 'lakeview',
        locations: [{ latitude: site.latitude, longitude: site.longitude }],
      }
    },
  },
  save_my_parking_spot: {
    GET: (asked) => {
      const { spot } = parkingOf(asked)
      if (!spot) throw new Refusal(404, { detail: 'Not found.' })
      return spot
    },
    POST: (asked) => {
      const parking = parkingOf(asked)
      // Merged with the saved spot, so a request with a few fields keeps the others. After a
      // DELETE it starts from nothing.
      return parking.spot = { ...parking.spot, ...asked.body }
    },
    DELETE: (asked) => { delete parkingOf(asked).spot },
  },
}
