/*
 * Puts an accessor on the document itself that passes each written cookie to the browser's own
 * setter and also keeps it in `browserPlace`. Reads come from the kept copies alone, so a cookie
 * that was never written through the accessor doesn't show up.
 */
import { browserPlace } from './places'

const PREFIX = 'cookie-'

interface Kept { value: string, expiry?: string }

function keep(cookie: string) {
  const [pair = '', ...attributes] = cookie.split(';')
  // Splits at the first "=" only: "a=b=c" gives the name "a" and the value "b=c".
  const [name = '', value = ''] = pair.split(/=(.*)/s)
  const expiry = attributes.map((one) => one.trim().split(/=(.*)/s)).find(([key]) => key?.toLowerCase() === 'expires')?.[1]
  browserPlace.setItem(PREFIX + name.trim(), JSON.stringify({ value, expiry } satisfies Kept))
}

function read() {
  const cookies: string[] = []
  for (const key of browserPlace.keys().filter((one) => one.startsWith(PREFIX))) {
    const { value, expiry } = JSON.parse(browserPlace.getItem(key)!) as Kept
    // Deleting a cookie means writing it with a past date; such an entry is dropped here at the
    // next read.
    if (expiry && new Date(expiry) <= new Date()) browserPlace.removeItem(key)
    else cookies.push(`${key.slice(PREFIX.length)}=${value}`)
  }
  return cookies.join('; ')
}

/** Apple's web view forgets cookies when the app stops; local storage keeps them. */
export function installCookieShim() {
  const own = Object.getOwnPropertyDescriptor(Document.prototype, 'cookie')
  if (!own?.set || !own.configurable) return
  Object.defineProperty(document, 'cookie', {
    configurable: true,
    get: read,
    set(cookie: string) {
      own.set!.call(document, cookie)
      keep(cookie)
    },
  })
}
