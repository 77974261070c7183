/** Wraps `localStorage` or `sessionStorage`. What these refuse, because they are blocked or full, stays in memory until the page closes. */
class Place {
  readonly #kept = new Map<string, string>()
  constructor(private storage?: Storage | null) {}
  keys() { return [...this.#kept.keys(), ...Object.keys(this.storage ?? {})] }
  getItem(key: string) { return this.#kept.get(key) ?? this.storage?.getItem(key) ?? null }

  /** False if the text is only kept in memory. So is one whose owner couldn't be stored (`isMarked`). */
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

/** If members block storage, even reading `window.localStorage` throws. */
function placeOf(name: 'localStorage' | 'sessionStorage') {
  try { return new Place(window[name]) } catch { return new Place() }
}

export const tabPlace = placeOf('sessionStorage')
export const browserPlace = placeOf('localStorage')
/** The owners of cookies are stored in `localStorage`: without it, cookies would stay for the next member. */
export const mayUseCookies = browserPlace.setItem('takesMarks', '')
browserPlace.removeItem('takesMarks')
