import { configConstant } from '../environment'
import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'

export interface AppStorageOptions {
  expires?: number
  expirationUnit?: 'hours' | 'minutes' | 'seconds' | 'milliseconds'
}
export interface AppStorage {
  get<T = unknown>(key: string): T | undefined
  get<T>(key: string, defaultValue: T): T
  set(key: string, value: unknown, options?: AppStorageOptions): void
  remove(key: string): void
  /** Removes every key that begins with the text. */
  removeByPrefix(prefix: string): void
}

const UNITS = { hours: 3_600_000, minutes: 60_000, seconds: 1_000, milliseconds: 1 }

function lifetime({ expires, expirationUnit }: AppStorageOptions) {
  const unit = expirationUnit && UNITS[expirationUnit]
  return unit ? expires! * unit : OV_CONSTANTS.numericConstants.SESSION_COOKIE_AGE * 1_000
}

/** On the phone: in memory, gone when the app stops. */
export class MemoryStorage implements AppStorage {
  #values = new Map<string, unknown>()
  #timers = new Map<string, ReturnType<typeof setTimeout>>()

  get<T>(key: string, defaultValue?: T) { return (this.#values.get(key) ?? defaultValue) as T }

  set(key: string, value: unknown, options: AppStorageOptions = {}) {
    this.#values.set(key, value)
    if (typeof options.expires !== 'number') return
    clearTimeout(this.#timers.get(key))
    this.#timers.set(key, setTimeout(() => this.remove(key), lifetime(options)))
  }

  remove(key: string) { this.#values.delete(key) }
  removeByPrefix(prefix: string) {
    for (const key of [...this.#values.keys()]) if (key.startsWith(prefix)) this.remove(key)
  }
}

/** Browsers drop a cookie that is larger than about 4,096 bytes without a word. */
const LARGEST_COOKIE = 4_000

interface Kept { value: unknown, until?: number }

/** In the browser: one cookie a key; what is too large for a cookie goes to the tab's own storage. */
export class BrowserStorage implements AppStorage {
  get<T>(key: string, defaultValue?: T) {
    const name = `${encodeURIComponent(key)}=`
    const cookie = document.cookie.split('; ').find((one) => one.startsWith(name))
    const value = cookie ? parsed(decodeURIComponent(cookie.slice(name.length))) : this.#kept(key)
    return (value ?? defaultValue) as T
  }

  #kept(key: string) {
    const kept = parsed(sessionStorage.getItem(key) ?? 'null') as Kept | null
    if (kept?.until && kept.until <= Date.now()) return void sessionStorage.removeItem(key)
    return kept?.value
  }

  set(key: string, value: unknown, options: AppStorageOptions = {}) {
    const until = typeof options.expires === 'number' ? Date.now() + lifetime(options) : undefined
    const cookie = `${encodeURIComponent(key)}=${encodeURIComponent(JSON.stringify(value ?? null))}`
    if (cookie.length > LARGEST_COOKIE) {
      this.remove(key)
      sessionStorage.setItem(key, JSON.stringify({ value, until } satisfies Kept))
      return
    }
    // The cookie is never gone in between: another tab would take the session for ended.
    sessionStorage.removeItem(key)
    const expiry = until === undefined ? '' : `; expires=${new Date(until).toUTCString()}`
    document.cookie = `${cookie}; path=/; samesite=lax${expiry}${location.protocol === 'https:' ? '; secure' : ''}`
  }

  remove(key: string) {
    document.cookie = `${encodeURIComponent(key)}=; path=/; expires=${new Date(0).toUTCString()}`
    sessionStorage.removeItem(key)
  }

  removeByPrefix(prefix: string) {
    // Cookies of others may have names that can't be decoded.
    const cookies = document.cookie.split('; ').filter((cookie) => cookie.startsWith(encodeURIComponent(prefix)))
    for (const cookie of cookies) this.remove(decodeURIComponent(cookie.split('=')[0]!))
    for (const key of Object.keys(sessionStorage)) if (key.startsWith(prefix)) this.remove(key)
  }
}

function parsed(text: string): unknown {
  try { return JSON.parse(text) } catch { return text }
}

declare module '../orvia' {
  interface Services { appStorage: AppStorage }
}
Orvia.service('appStorage', () => configConstant.IS_MOBILE ? new MemoryStorage() : new BrowserStorage())
