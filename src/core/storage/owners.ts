import { Orvia } from '../orvia'
import { browserPlace, tabPlace } from './places'
import type { Place } from './places'

/** Whom stored values belong to. The later in this list, the longer they stay. */
const OWNERS = [
  /** The member whose records are open: until a switch to another one. */
  'member',
  /** The signed-in member, even while they act for another: until the session ends. */
  'signedIn',
  /** Somebody who has yet to sign in or register: until the next sign-out. */
  'visitor',
  /** For good. */
  'device',
] as const
export type Owner = typeof OWNERS[number]
const staysFor = (owner: Owner, until: Owner) => OWNERS.indexOf(owner) > OWNERS.indexOf(until)

const declared = new Map<string, Owner>()
/** Declares whom the values of these keys belong to. All others are the open member's. */
export function belongTo(owner: Owner, ...keys: string[]) { for (const key of keys) declared.set(key, owner) }

const MARK = 'owner:'
/** Stores a key's owner beside it. After a reload, only this mark says whose the value is, and that the app itself stored it. */
export function mark(place: Place, key: string) {
  // If the file that calls `belongTo` for this key hasn't loaded yet, the owner stored before counts.
  const owner = declared.get(key) ?? place.getItem(MARK + key) ?? 'member'
  return owner === 'device' || place.setItem(MARK + key, owner)
}

function takeMarked(place: Place, until: Owner) {
  const marks = place.keys().filter((key) => key.startsWith(MARK) && !staysFor(place.getItem(key) as Owner, until))
  for (const key of marks) place.removeItem(key)
  return marks.map((key) => key.slice(MARK.length))
}

/** Removes the values of this owner and of those before it in the list, except `replaced`, which is overwritten at once. */
export function forgetStored(until: Owner, replaced?: string) {
  // Values stored before marks existed are only found by their declared keys.
  const known = [...declared].filter(([, owner]) => !staysFor(owner, until)).map(([key]) => key)
  for (const key of new Set([...known, ...takeMarked(browserPlace, until), ...takeMarked(tabPlace, until)])) {
    if (key === replaced) continue
    Orvia.services.appStorage.remove(key)
    browserPlace.removeItem(key)
    tabPlace.removeItem(key)
  }
}

/** `forgetStored` for this tab only: another tab may already be the next member's. */
export function forgetTab() { for (const key of takeMarked(tabPlace, 'visitor')) tabPlace.removeItem(key) }
