/** Keeps texts like the browser's own, for as long as the page is open. */
class InMemory {
  [key: string]: unknown
  getItem(key: string) { return Object.hasOwn(this, key) ? this[key] as string : null }
  setItem(key: string, text: string) { this[key] = text }
  removeItem(key: string) { delete this[key] }
}
export type Place = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>

/** Where members block storage, to look at it is an error already. */
function placeOf(name: 'localStorage' | 'sessionStorage'): Place {
  try { return window[name] ?? new InMemory() } catch { return new InMemory() }
}

export const tabPlace = placeOf('sessionStorage')
export const browserPlace = placeOf('localStorage')
/** Otherwise nobody could tell after a reload whose a cookie is, and it would stay for the next member. */
export const mayUseCookies = !(browserPlace instanceof InMemory)
