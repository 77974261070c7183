/** Wraps `localStorage` or `sessionStorage`. Where these are blocked or full, values stay in memory until the page closes. */
class Place {
  readonly #kept = new Map<string, string>()
  constructor(private storage?: Storage | null) {}
  keys() { return [...this.#kept.keys(), ...Object.keys(this.storage ?? {})] }
  getItem(key: string) { return this.#kept.get(key) ?? this.storage?.getItem(key) ?? null }

  /**
   * Returns false if the text is only kept in memory, because the storage
   * refuses it or its owner couldn't be stored (`isMarked` is false).
   */
  setItem(key: string, text: string, isMarked = true) {
    try {
      if (isMarked && this.storage) {
        this.storage.setItem(key, text)
        this.#kept.delete(key)
        return true
      }
    } catch { /* The storage is full or blocked: keep the text in memory. */ }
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
/** Whether cookies may be used. `localStorage` notes their owners: where it is blocked, they would stay for the next member. */
export const mayUseCookies = browserPlace.setItem('takesMarks', '')
browserPlace.removeItem('takesMarks')
