import { Orvia } from '../orvia'
import { browserPlace, tabPlace } from './places'
import type { Place } from './places'

/** Whose a stored value is. What belongs to one of them stays longer than what belongs to the one before. */
const OWNERS = [
  /** Whose records are open: until somebody else's are. */
  'member',
  /** Who has signed in, whoever they act for: as long as the session. */
  'signedIn',
  /** Who has yet to sign in or register: until the next sign-out. */
  'visitor',
  /** For good. */
  'device',
] as const
export type Owner = typeof OWNERS[number]
const staysFor = (owner: Owner, until: Owner) => OWNERS.indexOf(owner) > OWNERS.indexOf(until)

const declared = new Map<string, Owner>()
/** A value is the open member's, unless the file that stores it says here that it isn't. */
export function belongTo(owner: Owner, ...keys: string[]) { for (const key of keys) declared.set(key, owner) }

const MARK = 'owner:'
/** After a reload only its mark tells a value of ours from those of outside libraries, and whose it is. */
export function mark(place: Place, key: string) {
  // The file that says so may not be there yet.
  const owner = declared.get(key) ?? place.getItem(MARK + key) ?? 'member'
  return owner === 'device' || place.setItem(MARK + key, owner)
}

function takeMarked(place: Place, until: Owner) {
  const marks = place.keys().filter((key) => key.startsWith(MARK) && !staysFor(place.getItem(key) as Owner, until))
  for (const key of marks) place.removeItem(key)
  return marks.map((key) => key.slice(MARK.length))
}

/** Forgets what is stored for this owner and for those before, but for what is written anew at once. */
export function forgetStored(until: Owner, replaced?: string) {
  // What was stored before there were marks is known by its owner alone.
  const known = [...declared].filter(([, owner]) => !staysFor(owner, until)).map(([key]) => key)
  for (const key of new Set([...known, ...takeMarked(browserPlace, until), ...takeMarked(tabPlace, until)])) {
    if (key === replaced) continue
    Orvia.services.appStorage.remove(key)
    browserPlace.removeItem(key)
    tabPlace.removeItem(key)
  }
}

/** The same for this tab alone: another one may have gone on with the next member. */
export function forgetTab() { for (const key of takeMarked(tabPlace, 'visitor')) tabPlace.removeItem(key) }
