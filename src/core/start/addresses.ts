import { OV_CONSTANTS } from '../constants'

/** Route addresses end their path with "/". One that carries a further "#" is an outside answer and stays. */
function withFinalSlash(route: string): string {
  if (route.endsWith('/') || route.includes('/?') || route.includes('#')) return route
  return route.includes('?') ? route.replace('?', '/?') : `${route}/`
}

/** The address at which the page should stand. `patientPortal` is the one that was left for the patient portal. */
export function cleanAddress(href: string, patientPortal?: string | null): string {
  // The "//" behind a scheme stays.
  const clean = href.replace(/([^:/])\/{2,}/g, '$1/')
  const [pageText = '', route = ''] = clean.split(/#(.*)/s)
  const page = new URL(pageText)

  const [path = '', query = ''] = route.split(/\?(.*)/s)
  const answer = new URLSearchParams(query)
  if (patientPortal && answer.has('hasMyChartRedirectUrl')) {
    answer.delete('hasMyChartRedirectUrl')
    if (!answer.has('myChartError')) return patientPortal
    return `${patientPortal}${patientPortal.includes('?') ? '&' : '?'}${answer}`
  }
  // An outside sign-in comes back with its code in the page's own query.
  if (!route && page.searchParams.has('code')) return `${page.origin}/#/records_transfer/${page.search}`
  if (page.search) {
    const queries = [query, page.search.slice(1)].filter(Boolean).join('&')
    return `${page.origin}${page.pathname}#${withFinalSlash(`${path}?${queries}`)}`
  }
  return `${pageText}#${withFinalSlash(route)}`
}

/** True while the page is on its way to another address; nothing else should happen then. */
function leave(): boolean {
  const key = OV_CONSTANTS.LOCAL_STORAGE_KEYS.MYCHART_CONNECT_REDIRECT_URL
  const patientPortal = localStorage.getItem(key)
  const target = cleanAddress(location.href, patientPortal)
  if (target === location.href) return false
  if (patientPortal && target.startsWith(patientPortal)) localStorage.setItem(key, '')
  location.replace(target)
  return true
}

/** Must run before the router listens: it hears only of addresses that are in order. */
export function keepAddressesClean() {
  window.addEventListener('hashchange', (event) => { if (leave()) event.stopImmediatePropagation() })
  leave()
}
