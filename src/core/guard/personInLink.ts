import type { RouteParams } from '../routes'
import { inTab } from '../storage/stored'

const PERSONAL = [
  'first_name', 'last_name', 'gender', 'date_of_birth', 'email', 'phone', 'address_1', 'address_2', 'city', 'zipcode', 'state',
]

/** Personal data from a registration link of the patient portal or a letter. The address only keeps `isKnown`. */
export const knownPerson = inTab<RouteParams>('registration_person', 'visitor')

/** Stores the personal parameters of a registration link. Returns the other parameters, or undefined if none are personal. */
export function keepPerson(params: RouteParams): RouteParams | undefined {
  const given = Object.entries(params).filter(([, value]) => value != null)
  const isPersonal = ([name]: [string, unknown]) => PERSONAL.includes(name)
  if (!given.some(isPersonal)) return
  knownPerson.set(Object.fromEntries(given.filter(isPersonal)))
  return { ...Object.fromEntries(given.filter((one) => !isPersonal(one))), isKnown: 'true' }
}
