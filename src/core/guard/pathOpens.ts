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
  // An address may lack its final "/", which the app adds as it opens.
  const page = router.urlService.match({ path: pathname.replace(/\/*$/, '/'), search: Object.fromEntries(searchParams), hash: '' })
  const name = (page?.rule as StateRule | undefined)?.state?.name
  return name ? { name, params: page!.match } : undefined
}

/** What signing in again opens on a phone that has slept: the page of the message that has woken it, or the one that was left. */
export function pageAfterSleep() {
  const ahead = isAddressAhead() && pageAt(location.hash)
  if (ahead) return { state: ahead.name, params: ahead.params }
  const left = wantedPage()
  // There is nothing to come back to.
  return left?.state === 'page_not_found' ? undefined : left
}

/** Pages that the guard opens to everybody, for they say themselves who may not see them. */
const SAY_SO: Record<string, Section[] | undefined> = {
  clinical_summary: ['clinicalSummaryPage'], health_timeline: ['claims', 'encounter'], labs: ['labs'], my_fitness: ['myFitness'], sources: ['myFitness'],
}

/**
 * Whether a page opens to the acting member: by their rights, or those that are given, and by what the client has switched on.
 * One that only leads on counts as the next.
 */
export function pageOpens(name: string, params?: RouteParams, rights?: Rights): boolean {
  const route = routeOf(router.stateRegistry.get(name))
  const next = route?.screen?.redirectTo?.leadsTo
  if (next) return pageOpens(next, params, rights)
  const held = Orvia.rootScope.memberPermissions as Record<string, unknown> | null | undefined
  return !route || (hasStateAccess({ ...route, kinfoldSection: route.kinfoldSection ?? SAY_SO[name] }, params, rights)
    && (!held || !route.memberPermissions?.some((one) => held[one] !== true)))
}

/** Whether the acting member's rights open what the platform names by its path. What is no page of the app opens for everybody. */
export function pathOpens(path?: string | null): boolean {
  if (!path || (/^[a-z]+:/i.test(path) && !path.includes('#/'))) return true
  const page = pageAt(path)
  return !page || pageOpens(page.name, page.params)
}
