import { Param } from '@uirouter/core'
import type { Coming } from './backBySteps'
import { beginningOf } from './noteInAddress'
import type { PageName, PageParams, RouteParams } from './routes'
import { router } from './router'
import { addressParams, encodeWayBack, levelBefore, readWayBack, startOfFlow, wayBackIn } from './wayBack'
import type { BackParams } from './wayBack'

/** Pages named in the code are known to the routes. Those that the platform or a table names are known when it runs. */
export type Page<Name extends string> = Name & (string extends Name ? Name : Name extends PageName ? Name : never)
export type ParamsOf<Name extends string> = Name extends PageName ? PageParams<Name> : RouteParams

export interface Going {
  /** It opens anew even where it is open. */
  reload?: boolean
  /** In the history it takes the place of the page that is left. */
  replace?: boolean
}
export interface Opening extends Going {
  /** What the page, or one that it leads to, reads of the way back; `back` and `params`, if that is another page. */
  wayBack?: BackParams
  /** The page that is left waits for something to be chosen or done, and is where that ends: see `startOfFlow`. */
  waits?: boolean
  /** Whoever goes on to something else, as by the menu, chooses nothing any more for an earlier page that waits. */
  endsFlow?: boolean
}

/** With nothing that the page which is left happens to have, too. */
const go = (page: string, params: RouteParams, { reload, replace }: Going = {}, custom: Coming = { opensAnew: reload && !replace }) =>
  router.stateService.go(page, params, { inherit: false, reload, location: replace ? 'replace' : true, custom })

/** The parameters of a page with the way back to the one on the screen, or to that of `more`. */
export function withWayBack(page: string, params: RouteParams = {}, more: BackParams = {}): RouteParams {
  const { current, params: own } = router.globals
  const from = 'back' in more ? more : { back: current.name, params: { ...own, ...more.params } }
  const left = from.back ? addressParams(from.back, from.params) : from.params ?? {}
  const successState = more.successState ?? wayBackIn(left).successState
  return {
    // The page wanted after signing in.
    ...left.next && left.next !== page ? { next: left.next } : {},
    ...params,
    params: params.params ?? encodeWayBack({ ...more, ...from, successState }),
  }
}

/** Whether that very page is on the screen, wherever the member came from. */
function isOpen(page: string, params: RouteParams = {}) {
  const { current, params: own } = router.globals
  const known = current.name === page && router.stateRegistry.get(page)!.$$state!().parameters()
  return known && Param.equals(known, Param.values(known, { params: own.params, ...beginningOf(page), ...params }), own)
}

/** Opens a page, whose "Back" leads to this one. A second press on what leads there draws it anew, with its own way back. */
export function openPage<Name extends string>(
  page: Page<Name>, params?: ParamsOf<Name>, { endsFlow, waits, wayBack, ...change }: Opening = {},
) {
  const { current: { name }, params: own } = router.globals
  if (!waits && !Object.keys(wayBack ?? {}).length && isOpen(page, params)) {
    return go(page, { ...own }, { ...change, reload: true }, { opensAnew: change.reload })
  }
  const flow = waits ? { successState: name, finalSuccessState: name }
    : endsFlow && (readWayBack().successState || startOfFlow()) ? { successState: '' } : {}
  return go(page, withWayBack(page, params, { ...flow, ...wayBack }), change)
}

/** Opens a page from which nothing leads back here: something is done, or given up. */
export const leaveFor = <Name extends string>(page: Page<Name>, params?: ParamsOf<Name>, change?: Going) =>
  go(page, params ?? {}, change)

interface LeadingBack extends Going {
  /** Past that page, to the one before. */
  further?: boolean
  /** To the page of another level of the way back. */
  to?: BackParams
  /** What the page learns of this one. */
  with?: RouteParams
}
/** To where the member came from, else to `fallback`. */
export function leadBack<Name extends string>(
  fallback: Page<Name>, params?: ParamsOf<Name>, { further, to = readWayBack(), with: more, ...change }: LeadingBack = {},
) {
  const { back, params: before } = further ? levelBefore(to) : to
  return back && router.stateRegistry.get(back) ? go(back, { ...before, ...more }, change, { leadsBack: true }) : go(fallback, params ?? {}, change)
}

/** The address of a page, whose "Back" leads to this one. */
export const linkTo = <Name extends string>(page: Page<Name>, params?: ParamsOf<Name>, more?: BackParams): string =>
  router.stateService.href(page, withWayBack(page, params, more), { inherit: false })!

const pageOnScreen = (): BackParams => ({ back: router.globals.current.name, params: router.globals.params })
/** A path of this app that the platform names, with the way back to this page or another. No earlier page waits for a choice there. */
export const pathWithWayBack = (path: string, { back, params } = pageOnScreen()) =>
  `#${path}${path.includes('?') ? '&' : '?'}params=${encodeURIComponent(encodeWayBack({ back, params }))}`
export function openPath(path: string, from?: BackParams) { location.href = pathWithWayBack(path, from) }
