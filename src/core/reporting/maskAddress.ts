import { OV_CONSTANTS } from '../constants/first'
import { router } from '../router'

const MASK = '***'
/** Beside ids and switches. All else may tell what members search, who they are, or let others sign in as them. */
const PASSING = ['next', 'page', 'tab']
const passes = (name: string, value: string) => PASSING.includes(name) || /(^|_)id$|(Id|ID)$/.test(name) || /^(true|false)?$/.test(value)

let patterns: RegExp[] | undefined
/** Paths with a `{token}`, up to where it stands: those of the routes, and the one call that hands it on. */
const pathsWithToken = () => patterns ??= [
  ...router.stateRegistry.get().map(({ url }) => `#${url}`),
  `${OV_CONSTANTS.APIUrls.endpoints.email_update.base}{uid}/{token}/`,
]
  .filter((path) => path.includes('{token}'))
  .map((path) => new RegExp(`(${path.split('{token}')[0]!.replace(/\{\w+\}/g, '[^/]+')})[^/?#\\s]+`, 'g'))

/**
 * What an outside service gets to see of an address, or of every address in a text: the route and its ids. The rest of the
 * text stays as it is.
 */
export function maskAddress(text: string): string {
  const path = pathsWithToken().reduce((masked, pattern) => masked.replace(pattern, `$1${MASK}`), text)
  return path.replace(/([?&#])([^=&#?/\s]+)=([^&#\s"]*)/g, (all, sign: string, name: string, value: string) =>
    passes(name, value) ? all : `${sign}${name}=${MASK}`)
}

/** The same for every text in a record that is on its way out. */
export function maskWithin(record: object = {}) {
  for (const [name, value] of Object.entries(record)) {
    if (typeof value === 'string') (record as Record<string, unknown>)[name] = maskAddress(value)
    else if (value && typeof value === 'object') maskWithin(value as object)
  }
}
