/*
 * Stands in for a geocoding service: it turns a text or a pair of coordinates into at most one
 * place and wraps it in the service's response format. Texts are matched against the sample
 * world's streets first and then against a short list of towns, while coordinates are matched
 * against the towns only. `placeNamed` is exported, so other modules can look up a text in the
 * same way.
 */
import { Whole } from '../platform'
import type { Pages } from '../server'
import { home, pharmacies, practices } from '../world'
import type { Address } from '../world'
import { STATES } from './registration'

const town = (city: string, state: string, zipcode: string, latitude: number, longitude: number): Address =>
  ({ address_line_1: '', address_line_2: '', city, state, zipcode, latitude, longitude })

/**
 * The order matters: a city name alone gives the first match, so 'Birmingham' means 35203.
 */
const towns = [
  town('Birmingham', 'AL', '35203', 33.5186, -86.8104), town('Birmingham', 'AL', '35205', 33.4969, -86.8061),
  town('Birmingham', 'AL', '35222', 33.5228, -86.7664), town('Birmingham', 'AL', '35233', 33.5086, -86.8022),
  town('Homewood', 'AL', '35209', 33.4718, -86.8008), town('Beverly Hills', 'CA', '90210', 34.0901, -118.4065),
  town('New York', 'NY', '10001', 40.7506, -73.9972), town('Chicago', 'IL', '60601', 41.8858, -87.6181),
  town('Baltimore', 'MD', '21230', 39.2645, -76.6225), town('San Juan', 'PR', '00901', 18.4655, -66.1057),
  town('Birmingham', 'CA', '91406', 34.1898, -118.4977),
]
const addresses = [home, ...Object.values(practices), ...pharmacies]

/**
 * An empty name would be found in every text, hence the first check.
 */
const isNamedIn = (text: string, name: string) => !!name && text.toLowerCase().includes(name.toLowerCase())

/** If several cities have the same name, the state in the text decides. */
function cityNamed(text: string) {
  const cities = towns.filter(({ city }) => isNamedIn(text, city))
  // 'Birmingham, CA' ends with the state's code and gives 91406. The code has to be in capitals at
  // the very end, while a state's full name may be anywhere and in any case.
  return cities.find(({ state }) => isNamedIn(text, STATES[state] ?? '') || text.endsWith(state)) ?? cities[0]
}
/** The most exact place that the text names: a street, else a ZIP code, else a city. */
export const placeNamed = (text: string): Address | undefined => addresses.find(({ address_line_1 }) => isNamedIn(text, address_line_1))
  ?? towns.find(({ zipcode }) => isNamedIn(text, zipcode))
  ?? (/\b\d{5}\b/.test(text) ? undefined : cityNamed(text))

/**
 * Compares plain differences in degrees, which is enough to choose among a few towns. For
 * '33.5,-86.8' this gives 35205, just ahead of 35233. There is always a result, however far away.
 */
function nearest(latlng: string): Address {
  const [latitude = 0, longitude = 0] = latlng.split(',').map(Number)
  const away = (one: Address) => Math.hypot(one.latitude - latitude, one.longitude - longitude)
  return towns.reduce((best, one) => away(one) < away(best) ? one : best)
}

const part = (type: string, name: string) => ({ types: [type], short_name: name, long_name: name })
/**
 * Towns have no street, and `filter` drops the empty part: 'Homewood, AL 35209, USA'.
 */
const result = ({ address_line_1, city, state, zipcode, latitude, longitude }: Address) => ({
  address_components: [
    part('postal_code', zipcode), part('locality', city), part('administrative_area_level_1', state), part('country', 'US'),
  ],
  formatted_address: [address_line_1, city, `${state} ${zipcode}`, 'USA'].filter(Boolean).join(', '),
  geometry: { location: { lat: latitude, lng: longitude } },
})

/** Knows the sample places and a few towns, and answers in the form of the maps provider. */
export const pages: Pages = {
  geocoder: ({ searchParams }) => {
    const latlng = searchParams.get('latlng')
    const found = latlng ? nearest(latlng) : placeNamed(searchParams.get('address') ?? '')
    return new Whole({ results: found ? [result(found)] : [], status: found ? 'OK' : 'ZERO_RESULTS' })
  },
}
