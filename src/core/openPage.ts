import { Param } from '@uirouter/core'
import type { Coming } from './backBySteps'
import { beginningOf } from './noteInAddress'
import type { PageName, PageParams, RouteParams } from './routes'
import { router } from './router'
import { addressParams, encodeWayBack, levelBefore, readWayBack, startOfFlow, wayBackIn } from './wayBack'
import type { BackParams } from './wayBack'

/** Page names in the code are checked against the routes, those from the platform or a table aren't. */
export type Page<Name extends string> = Name & (string extends Name ? Name : Name extends PageName ? Name : never)
export type ParamsOf<Name extends string> = Name extends PageName ? PageParams<Name> : RouteParams

export interface Going {
  /** Reloads the page if it is already open. */
  reload?: boolean
  /** Replaces the current page in the history. */
  replace?: boolean
}
export interface Opening extends Going {
  /** Changes to the way back. With `back` and `params`, "Back" opens another page than this one. */
  wayBack?: BackParams
  /** This page waits for a choice or action on the next ones, which return here: see `startOfFlow`. */
  waits?: boolean
  /** Set when the member turns to something else, as by the menu: no earlier page waits for a choice any more. */
  endsFlow?: boolean
}

/** `inherit: false`: the page takes over no parameters of the current one. */
const go = (page: string, params: RouteParams, { reload, replace }: Going = {}, custom: Coming = { opensAnew: reload && !replace }) =>
  router.stateService.go(page, params, { inherit: false, reload, location: replace ? 'replace' : true, custom })

/** Adds to a page's parameters where its "Back" leads: to the open page, or to the one in `more`. */
export function withWayBack(page: string, params: RouteParams = {}, more: BackParams = {}): RouteParams {
  const { current, params: own } = router.globals
  const from = 'back' in more ? more : { back: current.name, params: { ...own, ...more.params } }
  const left = from.back ? addressParams(from.back, from.params) : from.params ?? {}
  const successState = more.successState ?? wayBackIn(left).successState
  return {
    // Pass on `next`, the page wanted after sign-in, unless that is the page being opened.
    ...left.next && left.next !== page ? { next: left.next } : {},
    ...params,
    params: params.params ?? encodeWayBack({ ...more, ...from, successState }),
  }
}

/** Whether the page is open with these parameters. Its way back may differ. */
function isOpen(page: string, params: RouteParams = {}) {
  const { current, params: own } = router.globals
  const known = current.name === page && router.stateRegistry.get(page)!.$$state!().parameters()
  return known && Param.equals(known, Param.values(known, { params: own.params, ...beginningOf(page), ...params }), own)
}

/** Opens a page whose "Back" leads here. If it is open already, it is drawn anew and keeps its way back. */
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

/** Opens a page without a way back here, as something is done or given up. */
export const leaveFor = <Name extends string>(page: Page<Name>, params?: ParamsOf<Name>, change?: Going) =>
  go(page, params ?? {}, change)

interface LeadingBack extends Going {
  /** Skips the page that the member came from, and opens the one before. */
  further?: boolean
  /** The way back to follow. By default, that of the open page. */
  to?: BackParams
  /** More parameters for the page that opens. */
  with?: RouteParams
}
/** Opens the page that the member came from, or else `fallback`. */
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
/**
 * Address for a path of this app that comes from the platform. Its "Back" leads
 * to this page, or to the given one. Earlier pages stop waiting for a choice.
 */
export const pathWithWayBack = (path: string, { back, params } = pageOnScreen()) =>
  `#${path}${path.includes('?') ? '&' : '?'}params=${encodeURIComponent(encodeWayBack({ back, params }))}`
export function openPath(path: string, from?: BackParams) { location.href = pathWithWayBack(path, from) }
