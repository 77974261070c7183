import type { StateRule } from '@uirouter/core'
import { isAddressAhead } from '../backBySteps'
import { Orvia } from '../orvia'
import { routeOf, router } from '../router'
import type { RouteParams } from '../routes'
import { hasStateAccess } from './rights'
import type { Rights } from './rights'
import type { Section } from './sectionPermissions'
import { wantedPage } from './wantedPage'

/** The page of the app to which an address of the platform leads: "/labs/", "#/labs" or "https://.../#/labs/?tab=1". */
export function pageAt(address: string): { name: string, params: RouteParams } | undefined {
  const { pathname, searchParams } = new URL(address.replace(/^[^#]*#/, '').replace(/^\/+/, '/'), location.origin)
  // Add the final "/", which an address may lack.
  const page = router.urlService.match({ path: pathname.replace(/\/*$/, '/'), search: Object.fromEntries(searchParams), hash: '' })
  const name = (page?.rule as StateRule | undefined)?.state?.name
  return name ? { name, params: page!.match } : undefined
}

/** The page to open after a phone has woken up and signed in again: the one of a notification, otherwise the one that the member left. */
export function pageAfterSleep() {
  const ahead = isAddressAhead() && pageAt(location.hash)
  if (ahead) return { state: ahead.name, params: ahead.params }
  const left = wantedPage()
  // The not-found page is nothing to come back to.
  return left?.state === 'page_not_found' ? undefined : left
}

/** Sections of the pages that check the rights themselves, and so have no `kinfoldSection` in their route. */
const SAY_SO: Record<string, Section[] | undefined> = {
  clinical_summary: ['clinicalSummaryPage'], health_timeline: ['claims', 'encounter'], labs: ['labs'], my_fitness: ['myFitness'], sources: ['myFitness'],
}

/**
 * Whether the current member may open a page, by their rights (or `rights`)
 * and the client's settings. A redirect counts as the page that it leads to.
 */
export function pageOpens(name: string, params?: RouteParams, rights?: Rights): boolean {
  const route = routeOf(router.stateRegistry.get(name))
  const next = route?.screen?.redirectTo?.leadsTo
  if (next) return pageOpens(next, params, rights)
  const held = Orvia.rootScope.memberPermissions as Record<string, unknown> | null | undefined
  return !route || (hasStateAccess({ ...route, kinfoldSection: route.kinfoldSection ?? SAY_SO[name] }, params, rights)
    && (!held || !route.memberPermissions?.some((one) => held[one] !== true)))
}

/** `pageOpens` for a path that the platform names. Addresses outside the app open for everybody. */
export function pathOpens(path?: string | null): boolean {
  if (!path || (/^[a-z]+:/i.test(path) && !path.includes('#/'))) return true
  const page = pageAt(path)
  return !page || pageOpens(page.name, page.params)
}
