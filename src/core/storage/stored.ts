import { parsed, written } from './appStorage'
import { belongTo, mark } from './owners'
import type { Owner } from './owners'
import { browserPlace, tabPlace } from './places'
import type { Place } from './places'

/** A value that outlives its screen. It is removed with its owner, by default the open member. */
export interface Stored<Value> {
  get(): Value | undefined
  /** Returns false if the browser refuses to store the value, which is then lost when the page closes. */
  set(value: Value): boolean
  remove(): void
}

/** Stores a value for this tab only, such as a half-filled form: another tab may hold a different one. */
export const inTab = <Value>(key: string, owner?: Owner) => storedIn<Value>(tabPlace, key, owner)
/** Stores a value for all tabs, and for the next visit. */
export const inBrowser = <Value>(key: string, owner?: Owner) => storedIn<Value>(browserPlace, key, owner)

function storedIn<Value>(place: Place, key: string, owner: Owner = 'member'): Stored<Value> {
  belongTo(owner, key)
  return {
    get: () => parsed(place.getItem(key)) as Value | undefined,
    set: (value) => place.setItem(key, written(value), mark(place, key)),
    remove: () => place.removeItem(key),
  }
}
