import { Orvia } from '../orvia'

/** What an area keeps of a member. */
export interface OfMember {
  /** Keys of the session store. */
  keys?: string[]
  /** The session store's keys that begin so. */
  prefixes?: string[]
  /** Keys of the browser's local storage. */
  localKeys?: string[]
  /** Empties what is kept in memory. */
  forget?(): void
  /** It belongs to whoever has signed in, not to the member they act for. */
  survivesSwitch?: boolean
}
/** A session that ran out while the app was closed was never signed out: what it left goes at the next sign-in. */
type Occasion = 'sign-out' | 'switch' | 'sign-in'

const list: OfMember[] = []
let last: Occasion | undefined
const leaves = ({ survivesSwitch }: OfMember, occasion: Occasion) => occasion === 'sign-out' || !survivesSwitch

function removeKeys({ keys = [], prefixes = [], localKeys = [] }: OfMember) {
  const { appStorage } = Orvia.services
  keys.forEach((key) => appStorage.remove(key))
  prefixes.forEach((prefix) => appStorage.removeByPrefix(prefix))
  localKeys.forEach((key) => localStorage.removeItem(key))
}

/** Each area names here what must not be there for the next member. */
export function forgetWithMember(kept: OfMember) {
  list.push(kept)
  // The area comes after the member has gone, and before the next one can have left anything in it.
  if (last && leaves(kept, last)) removeKeys(kept)
}

export function forgetMember(occasion: Occasion) {
  last = occasion
  for (const kept of list) {
    if (!leaves(kept, occasion)) continue
    removeKeys(kept)
    if (occasion !== 'sign-in') kept.forget?.()
  }
}
