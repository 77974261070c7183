import { OV_CONSTANTS } from '../constants/first'
import { router } from '../router'

const MASK = '***'
/** Parameters that aren't masked, like ids and switches. All others may hold searches, personal data or tokens. */
const PASSING = ['next', 'page', 'tab']
const passes = (name: string, value: string) => PASSING.includes(name) || /(^|_)id$|(Id|ID)$/.test(name) || /^(true|false)?$/.test(value)

const { base } = OV_CONSTANTS.APIUrls.endpoints.email_update
const upToToken = (path: string) => new RegExp(`(${path.split('{token}')[0]!.replace(/\{\w+\}/g, '[^/]+')})[^/?#\\s]+`, 'g')

let patterns: RegExp[] | undefined
/** Patterns for the paths that hold a token: of routes, and of one API call. */
function pathsWithToken() {
  if (patterns) return patterns
  const call = upToToken(`${base}{uid}/{token}/`)
  const routes = router.stateRegistry.get().filter(({ url }) => url?.includes('{token}')).map(({ url }) => upToToken(`#${url}`))
  // Routes with a token are only known once the areas have loaded. Until then, mask the path of every page.
  if (!routes.length) return [call, /(#\/)[^?#\s]+/g]
  return patterns = [call, ...routes]
}

const FILE = /^((?:\w+:\/\/[^/]+)?\/(?:.*\/)?)[^/]+(\.\w+)$/
/** The app's own files stay readable, to see which one has failed. */
const OWN_FILE = /^(\w+:\/\/[^/]+)?\/(assets|images|themes)\/|\.(css|html|js|json|map|woff2)$/
/** Masks the file names of pictures and documents, which may reveal what the files show. */
const maskFile = (address: string) => OWN_FILE.test(address) ? address : address.replace(FILE, `$1${MASK}$2`)

/** Masks every address in a text for an outside service: only the route and its ids stay readable. */
export function maskAddress(text: string): string {
  const path = pathsWithToken().reduce((masked, pattern) => masked.replace(pattern, `$1${MASK}`), text)
  return path.replace(/[^\s?#"]+/g, maskFile).replace(/([?&#])([^=&#?/\s]+)=([^&#\s"]*)/g, (all, sign: string, name: string, value: string) =>
    passes(name, value) ? all : `${sign}${name}=${MASK}`)
}

/** `maskAddress` for every text in a record, which is changed in place. */
export function maskWithin(record: object = {}) {
  for (const [name, value] of Object.entries(record)) {
    if (typeof value === 'string') (record as Record<string, unknown>)[name] = maskAddress(value)
    else if (value && typeof value === 'object') maskWithin(value as object)
  }
}
