import { OV_CONSTANTS } from '../constants/first'
import { router } from '../router'

const MASK = '***'
/** Beside ids and switches. All else may tell what members search, who they are, or let others sign in as them. */
const PASSING = ['next', 'page', 'tab']
const passes = (name: string, value: string) => PASSING.includes(name) || /(^|_)id$|(Id|ID)$/.test(name) || /^(true|false)?$/.test(value)

const { base } = OV_CONSTANTS.APIUrls.endpoints.email_update
const upToToken = (path: string) => new RegExp(`(${path.split('{token}')[0]!.replace(/\{\w+\}/g, '[^/]+')})[^/?#\\s]+`, 'g')

let patterns: RegExp[] | undefined
/** Up to where a token stands: in the routes, and in the one call that hands it on. */
function pathsWithToken() {
  if (patterns) return patterns
  const call = upToToken(`${base}{uid}/{token}/`)
  const routes = router.stateRegistry.get().filter(({ url }) => url?.includes('{token}')).map(({ url }) => upToToken(`#${url}`))
  // They come with the areas. Until then any path may hold one.
  if (!routes.length) return [call, /(#\/)[^?#\s]+/g]
  return patterns = [call, ...routes]
}

const FILE = /^((?:\w+:\/\/[^/]+)?\/(?:.*\/)?)[^/]+(\.\w+)$/
/** They come with the app, and whoever looks after it has to see which one has failed. */
const OWN_FILE = /^(\w+:\/\/[^/]+)?\/(assets|images|themes)\/|\.(css|html|js|json|map|woff2)$/
/** Pictures and documents are called after what they show. */
const maskFile = (address: string) => OWN_FILE.test(address) ? address : address.replace(FILE, `$1${MASK}$2`)

/**
 * What an outside service gets to see of an address, or of every address in a text: the route and its ids. The rest of the
 * text stays as it is.
 */
export function maskAddress(text: string): string {
  const path = pathsWithToken().reduce((masked, pattern) => masked.replace(pattern, `$1${MASK}`), text)
  return path.replace(/[^\s?#"]+/g, maskFile).replace(/([?&#])([^=&#?/\s]+)=([^&#\s"]*)/g, (all, sign: string, name: string, value: string) =>
    passes(name, value) ? all : `${sign}${name}=${MASK}`)
}

/** The same for every text in a record that is on its way out. */
export function maskWithin(record: object = {}) {
  for (const [name, value] of Object.entries(record)) {
    if (typeof value === 'string') (record as Record<string, unknown>)[name] = maskAddress(value)
    else if (value && typeof value === 'object') maskWithin(value as object)
  }
}
