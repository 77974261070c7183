import type { RouteParams } from '../routes'
import { inTab } from '../storage/stored'

const PERSONAL = [
  'first_name', 'last_name', 'gender', 'date_of_birth', 'email', 'phone', 'address_1', 'address_2', 'city', 'zipcode', 'state',
]

/** Whom the patient portal or a letter has sent to the registration. Its address says no more than that somebody is known. */
export const knownPerson = inTab<RouteParams>('registration_person', 'visitor')

/** Keeps what a link to the registration tells of a person, and returns what may stay in the address. Nothing: all of it. */
export function keepPerson(params: RouteParams): RouteParams | undefined {
  const given = Object.entries(params).filter(([, value]) => value != null)
  const isPersonal = ([name]: [string, unknown]) => PERSONAL.includes(name)
  if (!given.some(isPersonal)) return
  knownPerson.set(Object.fromEntries(given.filter(isPersonal)))
  return { ...Object.fromEntries(given.filter((one) => !isPersonal(one))), isKnown: 'true' }
}
