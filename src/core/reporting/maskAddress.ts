import { OV_CONSTANTS } from '../constants'
import { router } from '../router'

const MASK = '***'
/** Tickets, and what a search says of the member: who they are, how old, and where. */
const SECRETS = ['code', 'loginData', 'userData', 'visit_for', 'dateOfBirth', 'userLocation', 'latitude', 'longitude']
const isSecret = (name: string) => /token/i.test(name) || SECRETS.includes(name)

function parsed(text: string): unknown {
  try { return JSON.parse(text) } catch { return undefined }
}
function decoded(text: string): string {
  try { return decodeURIComponent(text) } catch { return text }
}

/** A value may be a record in text form, encoded once for each level of the way back that it travelled in. */
function maskValue(text: string): string {
  const record = parsed(text)
  if (record && typeof record === 'object') {
    return JSON.stringify(record, (name, value: unknown) =>
      isSecret(name) ? MASK : typeof value === 'string' ? maskValue(value) : value)
  }
  const inner = decoded(text)
  // A record that was cut off can't be searched.
  if (inner === text) return /^(\{|%(25)*7B)/i.test(text) ? MASK : text
  const masked = maskValue(inner)
  return masked === inner ? text : encodeURIComponent(masked)
}

let patterns: RegExp[] | undefined
/** Paths with a `{token}`, up to where it stands: those of the routes, and the one call that hands it on. */
const pathsWithToken = () => patterns ??= [
  ...router.stateRegistry.get().map(({ url }) => `#${url}`),
  `${OV_CONSTANTS.APIUrls.endpoints.email_update.base}{uid}/{token}/`,
]
  .filter((path) => path.includes('{token}'))
  .map((path) => new RegExp(`(${path.split('{token}')[0]!.replace(/\{\w+\}/g, '[^/]+')})[^/?#\\s]+`, 'g'))

/**
 * Takes the secrets out of an address, or of every address in a text, before an outside service gets to see it:
 * whoever reads them there could sign in with them. Everything else stays as it is.
 */
export function maskAddress(text: string): string {
  const path = pathsWithToken().reduce((masked, pattern) => masked.replace(pattern, `$1${MASK}`), text)
  return path.replace(/([?&#])([^=&#?/\s]+)=([^&#\s"]*)/g, (_, sign: string, name: string, value: string) =>
    `${sign}${name}=${isSecret(decoded(name)) ? MASK : maskValue(value)}`)
}

/** The same for every text in a record that is on its way out. */
export function maskWithin(record: object = {}) {
  for (const [name, value] of Object.entries(record)) {
    if (typeof value === 'string') (record as Record<string, unknown>)[name] = maskAddress(value)
    else if (value && typeof value === 'object') maskWithin(value as object)
  }
}
