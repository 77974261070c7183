import { Orvia } from '../orvia'
import type { RouteParams, RouteState } from '../routes'
import { isErrorPage } from './errorPages'

/** One change of screen as the rules of the guard see it. */
export interface Change {
  to: RouteState
  toParams: RouteParams
  from: RouteState
  fromParams: RouteParams
  /** The browser has moved there already: by its own buttons, a link or a typed address. */
  isByAddress?: boolean
  /** In the history it takes the place of the page that is left, which has only led on. */
  isLedOn?: boolean
  /** The first change of the session, or since the page was loaded: what the member may see isn't known yet. */
  isFirst?: boolean
}

/**
 * Where the member is, or is on the way to. Late answers of a page already left are told apart by it, and error pages
 * lead back there.
 */
export let latestTarget: string | undefined
let latestParams: RouteParams = {}

export function setOut(page: string | undefined, params: RouteParams) {
  latestTarget = page
  latestParams = params
}

/** Tells, when an answer arrives late, whether the member has stayed on the page where they asked for it. */
export function samePage(): () => boolean {
  const page = latestTarget
  return () => latestTarget === page
}

/** The page that the member wants to see; behind an error page it is the one that failed. */
export const wantedPage = () => isErrorPage(latestTarget) ? Orvia.rootScope.previousState
  : latestTarget ? { state: latestTarget, params: latestParams } : undefined

declare module '../orvia' {
  interface RootScope {
    /** The page for which an error page stands. */
    previousState?: { state: string, params: RouteParams }
  }
}
