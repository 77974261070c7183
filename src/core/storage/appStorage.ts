import { configConstant } from '../environment'
import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'
import { mark } from './owners'
import { browserPlace, mayUseCookies, tabPlace } from './places'

interface AppStorageOptions {
  expires?: number
  expirationUnit?: 'hours' | 'minutes' | 'seconds' | 'milliseconds'
}
interface AppStorage {
  get<T = unknown>(key: string): T | undefined
  get<T>(key: string, defaultValue: T): T
  set(key: string, value: unknown, options?: AppStorageOptions): void
  remove(key: string): void
}

const UNITS = { hours: 3_600_000, minutes: 60_000, seconds: 1_000, milliseconds: 1 }

function lifetime({ expires, expirationUnit }: AppStorageOptions) {
  const unit = expirationUnit && UNITS[expirationUnit]
  return unit ? expires! * unit : OV_CONSTANTS.numericConstants.SESSION_COOKIE_AGE * 1_000
}

/** Storage of the phone app: in memory, gone when the app stops. */
export class MemoryStorage implements AppStorage {
  #values = new Map<string, unknown>()
  #ends = new Map<string, { at: number, running: number }>()

  get<T>(key: string, defaultValue?: T) {
    this.#forgetEnded(key)
    return (this.#values.get(key) ?? defaultValue) as T
  }

  set(key: string, value: unknown, options: AppStorageOptions = {}) {
    mark(browserPlace, key)
    this.#forgetEnded(key)
    this.#values.set(key, value)
    // Without `expires`, the new value expires when the old one would have.
    if (typeof options.expires === 'number') {
      const left = lifetime(options)
      this.#ends.set(key, { at: Date.now() + left, running: performance.now() + left })
    }
  }

  remove(key: string) { this.#values.delete(key) }

  /** Removes an expired value. Checks two clocks, as the system time can be set back. A timer would stop while the phone sleeps. */
  #forgetEnded(key: string) {
    const end = this.#ends.get(key)
    if (!end || (Date.now() < end.at && performance.now() < end.running)) return
    this.#ends.delete(key)
    this.remove(key)
  }
}

/** Browsers silently drop cookies above about 4,096 bytes, and all cookies if members block them. */
const LARGEST_COOKIE = 4_000

interface Kept { value: unknown, until?: number }

/** Storage in the browser: one cookie per key. What fits in no cookie goes to `sessionStorage`. */
export class BrowserStorage implements AppStorage {
  get<T>(key: string, defaultValue?: T) {
    const cookie = cookieOf(key)
    return ((cookie === undefined ? this.#kept(key) : parsed(cookie)) ?? defaultValue) as T
  }

  #kept(key: string) {
    const kept = parsed(tabPlace.getItem(key)) as Kept | undefined
    if (kept?.until && kept.until <= Date.now()) return void tabPlace.removeItem(key)
    return kept?.value
  }

  set(key: string, value: unknown, options: AppStorageOptions = {}) {
    const until = typeof options.expires === 'number' ? Date.now() + lifetime(options) : undefined
    const text = written(value)
    const cookie = `${encodeURIComponent(key)}=${encodeURIComponent(text)}`
    if (mayUseCookies && cookie.length <= LARGEST_COOKIE) {
      // Don't remove the old cookie first. Otherwise another tab would think that the session has ended.
      setCookie(key, cookie, until)
      if (cookieOf(key) === text) return tabPlace.removeItem(key)
    }
    this.remove(key)
    tabPlace.setItem(key, JSON.stringify({ value, until } satisfies Kept), mark(tabPlace, key))
  }

  remove(key: string) {
    if (cookieOf(key) !== undefined) write(`${encodeURIComponent(key)}=`, 0)
    tabPlace.removeItem(key)
  }
}

function cookieOf(key: string) {
  const name = `${encodeURIComponent(key)}=`
  const cookie = document.cookie.split('; ').find((one) => one.startsWith(name))
  return cookie && decoded(cookie.slice(name.length))
}

/** Unencoded cookies may hold a bare "%", which can't be decoded, so they are returned as they are. */
function decoded(value: string) {
  try { return decodeURIComponent(value) } catch { return value }
}

function write(cookie: string, until?: number) {
  const expiry = until === undefined ? '' : `; expires=${new Date(until).toUTCString()}`
  document.cookie = `${cookie}; path=/; samesite=lax${expiry}${location.protocol === 'https:' ? '; secure' : ''}`
}

/** Writes a cookie ("name=value") as it is given, as pages outside the app may read it, too. */
export function setCookie(key: string, cookie: string, until?: number) {
  mark(browserPlace, key)
  write(cookie, until)
}

/** Reads JSON. Other texts, written outside the app, stay as they are. */
export function parsed(text: string | null): unknown {
  try { return JSON.parse(text ?? 'null') ?? undefined } catch { return text }
}

/** Writes JSON, but plain texts without quotes, as pages outside the app read some of them. */
export const written = (value: unknown) =>
  typeof value === 'string' && parsed(value) === value ? value : JSON.stringify(value ?? null)

declare module '../orvia' {
  interface Services { appStorage: AppStorage }
}
Orvia.service('appStorage', () => configConstant.IS_MOBILE ? new MemoryStorage() : new BrowserStorage())
