import { mayLeave } from '../askToLeave'
import { stayOnPage } from '../backBySteps'
import { endChange } from '../guard'
import { Orvia } from '../orvia'
import { router } from '../router'
import { leftForPortal } from './leftForPortal'

/** Route addresses end their path with "/". One that carries a further "#" is an outside answer and stays. */
function withFinalSlash(route: string): string {
  if (route.endsWith('/') || route.includes('/?') || route.includes('#')) return route
  return route.includes('?') ? route.replace('?', '/?') : `${route}/`
}

/** Where a link was cut off within a letter's code, the signs left over stand for themselves. */
function readable(part: string): string {
  try {
    decodeURIComponent(part)
    return part
  } catch {
    return part.replaceAll('%', '%25')
  }
}

/** What mail programs make of a link: "&" in the way of HTML, a query of their own, the end of the sentence. Searches may end so, too. */
const asSent = (route: string) => {
  const link = route.replaceAll('&amp;', '&').replace(/(\?.*)\?utm_/, '$1&utm_')
  return /[?&][^=&]*(search|text|name|title|address)[^=&]*=[^&]*$/i.test(link) ? link : link.replace(/[).]+$/, '')
}

/** The address at which the page should stand. `patientPortal` is the one that was left for the patient portal. */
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
  // An outside sign-in comes back with its code, or its refusal, in the page's own query. It may write a blank as "+".
  if (!route && (page.searchParams.has('code') || page.searchParams.has('error'))) {
    return `${page.origin}${page.pathname}#/records_transfer/${page.search.replaceAll('+', '%20')}`
  }
  if (page.search) {
    const queries = [query, page.search.slice(1)].filter(Boolean).join('&')
    return `${page.origin}${page.pathname}#${withFinalSlash(`${path}?${queries}`)}`
  }
  return `${pageText}#${withFinalSlash(route)}`
}

/** Puts the page's address in order. True while the page is on its way there; nothing else should happen then. */
export function leaveForCleanAddress(): boolean {
  const patientPortal = leftForPortal.get()
  const target = cleanAddress(location.href, patientPortal)
  if (target === location.href) return false
  if (/[?&]hasMyChartRedirectUrl\b/.test(location.hash)) leftForPortal.set('')
  location.replace(target)
  return true
}

/** Opens the screen of the address, and of each one that follows. */
export function followAddress() {
  const { globals, stateService, urlService } = router
  const open = () => {
    if (leaveForCleanAddress()) return
    const underWay = globals.transition
    // The very page that is being opened: whoever has pressed both ways back gets there, by this entry of the history.
    if (underWay && stateService.href(underWay.to(), underWay.params(), { inherit: false }) === location.hash) {
      underWay.options().location = 'replace'
      return
    }
    urlService.sync()
    // The address is that of the page still on the screen. Before the first one it can only be that of the page to come.
    if (underWay && underWay === globals.transition && globals.current.name) endChange(underWay)
  }
  let isAsking = false
  urlService.onChange(async (event) => {
    // Of several changes at once only the last one counts.
    if ((event as HashChangeEvent).newURL !== location.href || isAsking) return
    // While the app stands still the browser is on another page's entry, and "Back" would lead past that page afterwards.
    if (Orvia.rootScope.isAppFreezeModalOpened) return stayOnPage()
    const answer = mayLeave()
    if (answer === true) return open()
    isAsking = true
    const leaves = await answer
    isAsking = false
    if (leaves) open()
    else stayOnPage()
  })
  // No page is on the screen yet, and the phone may be on its way to sign-in already.
  if (!leaveForCleanAddress()) urlService.sync()
}
