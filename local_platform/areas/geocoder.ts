import type { Pages } from '../server'

const places: Record<string, [city: string, state: string]> = {
  35203: ['Birmingham', 'AL'], 90210: ['Beverly Hills', 'CA'], 10001: ['New York', 'NY'], 60601: ['Chicago', 'IL'],
}
const part = (type: string, name: string) => ({ types: [type], short_name: name, long_name: name })

/** Knows a few ZIP codes, and answers in the form of the maps provider. */
export const pages: Pages = {
  geocoder: ({ searchParams }) => {
    const zipcode = searchParams.get('address') ?? '35203'
    const [city, state] = places[zipcode] ?? []
    return JSON.stringify({ results: city ? [{ address_components: [
      part('postal_code', zipcode), part('locality', city), part('administrative_area_level_1', state!),
    ] }] : [] })
  },
}
