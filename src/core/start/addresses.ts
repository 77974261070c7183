import { mayLeave } from '../askToLeave'
import { stayOnPage } from '../backBySteps'
import { endChange } from '../guard'
import { Orvia } from '../orvia'
import { router } from '../router'
import { leftForPortal } from './leftForPortal'

/** Adds the final "/" that routes have. An address with a second "#" is the answer of an outside service, and stays. */
function withFinalSlash(route: string): string {
  if (route.endsWith('/') || route.includes('/?') || route.includes('#')) return route
  return route.includes('?') ? route.replace('?', '/?') : `${route}/`
}

/** A link may be cut off within an encoded character, like "%C3%". Then its "%" are escaped, so that it can be decoded. */
function readable(part: string): string {
  try {
    decodeURIComponent(part)
    return part
  } catch {
    return part.replaceAll('%', '%25')
  }
}

/**
 * Repairs what mail programs make of links: "&amp;", a second "?" before "utm_", the
 * sentence's final "." or ")". A search text may itself end in "." or ")", and keeps it.
 */
const asSent = (route: string) => {
  const link = route.replaceAll('&amp;', '&').replace(/(\?.*)\?utm_/, '$1&utm_')
  return /[?&][^=&]*(search|text|name|title|address)[^=&]*=[^&]*$/i.test(link) ? link : link.replace(/[).]+$/, '')
}

/** The corrected address. `patientPortal` is the page from which the member went to the patient portal. */
export function cleanAddress(href: string, patientPortal?: string | null): string {
  // The "//" behind a scheme stays.
  const clean = href.replace(/([^:/])\/{2,}/g, '$1/')
  const [pageText = '', rest = ''] = clean.split(/#(.*)/s)
  const route = asSent(rest).replace(/[^/?&=#]+/g, readable)
  const page = new URL(pageText)

  const [path = '', query = ''] = route.split(/\?(.*)/s)
  const answer = new URLSearchParams(query)
  if (patientPortal && answer.has('hasMyChartRedirectUrl')) {
    answer.delete('hasMyChartRedirectUrl')
    if (!answer.has('myChartError')) return patientPortal
    return `${patientPortal}${patientPortal.includes('?') ? '&' : '?'}${answer}`
  }
  // An outside sign-in returns its code, or an error, in the page's own query. It may write blanks as "+".
  if (!route && (page.searchParams.has('code') || page.searchParams.has('error'))) {
    return `${page.origin}${page.pathname}#/records_transfer/${page.search.replaceAll('+', '%20')}`
  }
  if (page.search) {
    const queries = [query, page.search.slice(1)].filter(Boolean).join('&')
    return `${page.origin}${page.pathname}#${withFinalSlash(`${path}?${queries}`)}`
  }
  return `${pageText}#${withFinalSlash(route)}`
}

/** Corrects the page's address. Returns true if the browser is moving to the corrected one: callers then do nothing more. */
export function leaveForCleanAddress(): boolean {
  const patientPortal = leftForPortal.get()
  const target = cleanAddress(location.href, patientPortal)
  if (target === location.href) return false
  if (/[?&]hasMyChartRedirectUrl\b/.test(location.hash)) leftForPortal.set('')
  location.replace(target)
  return true
}

export function followAddress() {
  const { globals, stateService, urlService } = router
  const open = () => {
    if (leaveForCleanAddress()) return
    const underWay = globals.transition
    // The page of this address is opening already, as after pressing "Back" twice: it takes over this history entry.
    if (underWay && stateService.href(underWay.to(), underWay.params(), { inherit: false }) === location.hash) {
      underWay.options().location = 'replace'
      return
    }
    urlService.sync()
    // If `sync` opened nothing, the address is that of the page on the screen, so cancel
    // the page that is opening. Before the first page there is nothing to stay on.
    if (underWay && underWay === globals.transition && globals.current.name) endChange(underWay)
  }
  let isAsking = false
  urlService.onChange(async (event) => {
    // Of several changes at once only the last one counts.
    if ((event as HashChangeEvent).newURL !== location.href || isAsking) return
    // While the app is frozen undo the browser's move, or a later "Back" would skip a page.
    if (Orvia.rootScope.isAppFreezeModalOpened) return stayOnPage()
    const answer = mayLeave()
    if (answer === true) return open()
    isAsking = true
    const leaves = await answer
    isAsking = false
    if (leaves) open()
    else stayOnPage()
  })
  // Don't ask `mayLeave` before the first page: nothing could be lost yet, even if the phone has begun to open sign-in.
  if (!leaveForCleanAddress()) urlService.sync()
}
