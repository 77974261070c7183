/** Texts like the browser's own. What that doesn't take, because members block it or it is full, stays while the page is open. */
class Place {
  readonly #kept = new Map<string, string>()
  constructor(private storage?: Storage | null) {}
  keys() { return [...this.#kept.keys(), ...Object.keys(this.storage ?? {})] }
  getItem(key: string) { return this.#kept.get(key) ?? this.storage?.getItem(key) ?? null }

  /** False when it goes with the page. So does what nobody could tell the owner of after a reload. */
  setItem(key: string, text: string, isMarked = true) {
    try {
      if (isMarked && this.storage) {
        this.storage.setItem(key, text)
        this.#kept.delete(key)
        return true
      }
    } catch { /* It is full, or takes nothing. */ }
    this.removeItem(key)
    this.#kept.set(key, text)
    return false
  }

  removeItem(key: string) {
    this.#kept.delete(key)
    this.storage?.removeItem(key)
  }
}
export type { Place }

/** Where members block storage, to look at it is an error already. */
function placeOf(name: 'localStorage' | 'sessionStorage') {
  try { return new Place(window[name]) } catch { return new Place() }
}

export const tabPlace = placeOf('sessionStorage')
export const browserPlace = placeOf('localStorage')
/** Otherwise nobody could tell after a reload whose a cookie is, and it would stay for the next member. */
export const mayUseCookies = browserPlace.setItem('takesMarks', '')
browserPlace.removeItem('takesMarks')
