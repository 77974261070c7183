import type { StateRule } from '@uirouter/core'
import { routeOf, router } from '../router'
import type { RouteParams } from '../routes'
import { hasStateAccess } from './rights'

/** The page of the app to which an address of the platform leads: "/labs/", "#/labs" or "https://.../#/labs/?tab=1". */
export function pageAt(address: string): { name: string, params: RouteParams } | undefined {
  const { pathname, searchParams } = new URL(address.replace(/^[^#]*#/, ''), location.origin)
  // An address may lack its final "/", which the app adds as it opens.
  const page = router.urlService.match({ path: pathname.replace(/\/*$/, '/'), search: Object.fromEntries(searchParams), hash: '' })
  const name = (page?.rule as StateRule | undefined)?.state?.name
  return name ? { name, params: page!.match } : undefined
}

/** Whether the acting member's rights open what the platform names by its path. What is no page of the app opens for everybody. */
export function pathOpens(path?: string | null): boolean {
  if (!path || (/^[a-z]+:/i.test(path) && !path.includes('#/'))) return true
  const { name, params } = pageAt(path) ?? {}
  if (!name) return true
  const route = routeOf(router.stateRegistry.get(name))
  const target = route.screen?.redirectTo?.leadsTo
  return hasStateAccess(target ? routeOf(router.stateRegistry.get(target)) : route, params)
}
