import { Orvia } from '../orvia'
import type { RouteParams, RouteState } from '../routes'
import { isErrorPage } from './errorPages'

export interface Change {
  to: RouteState
  toParams: RouteParams
  from: RouteState
  fromParams: RouteParams
  /** The browser's address has changed already: by Back or Forward, a link, or typing. */
  isByAddress?: boolean
  /** The page that is left was only a redirect, so the new one replaces it in the history. */
  isLedOn?: boolean
  /** The first change of page since sign-in or since the app was loaded: the rights aren't known yet. */
  isFirst?: boolean
}

/** The page that is open, or being opened. Comparing it shows whether a late answer belongs to an earlier page. */
export let latestTarget: string | undefined
let latestParams: RouteParams = {}

export function setOut(page: string | undefined, params: RouteParams) {
  latestTarget = page
  latestParams = params
}

export function samePage(): () => boolean {
  const page = latestTarget
  return () => latestTarget === page
}

/** The page that the member wants to see; behind an error page it is the one that failed. */
export const wantedPage = () => isErrorPage(latestTarget) ? Orvia.rootScope.previousState
  : latestTarget ? { state: latestTarget, params: latestParams } : undefined

declare module '../orvia' {
  interface RootScope {
    /** The page that failed, while an error page shows in its place. */
    previousState?: { state: string, params: RouteParams }
  }
}
