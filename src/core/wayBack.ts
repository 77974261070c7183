import { DefType } from '@uirouter/core'
import type { RouteParams } from './routes'
import { router } from './router'
import { forgetWithMember } from './storage/forgetWithMember'

/*
  Every page is told where the member came from. The record travels in its address, as `params`, and its own `params` hold
  the record of the page before: so "Back" leads all the way, even after a reload.

  A parameter that a page has in `params` of its route and not in `url` is handed over in memory. It may be a lab result or
  a password, so it neither leaves through an address nor comes from one, where a link could have put anything. As long as
  the app isn't reloaded and the member stays, "Back" finds it again; after that the page is opened without it.
*/

/** One level of the way back. Pages that read more of it declare that beside themselves. */
export interface BackParams {
  back?: string
  params?: RouteParams
  /** Where a page on the way leads with what is chosen there. Later levels take it over. Empty: no earlier page waits any more. */
  successState?: string
  /** On the level at which a flow of several steps has started, and to which it returns. */
  finalSuccessState?: string
}

export const encodeParams = (record: unknown): string => encodeURIComponent(JSON.stringify(record) ?? '')

/** Whatever can't be read, or is no record, counts as an empty one. */
export function decodeParams(text: unknown): Record<string, unknown> {
  try {
    const record: unknown = JSON.parse(decodeURIComponent(text as string))
    return record && typeof record === 'object' && !Array.isArray(record) ? record as Record<string, unknown> : {}
  } catch {
    return {}
  }
}

const paramsOf = (page: string) => router.stateRegistry.get(page)?.$$state!().parameters() ?? []

/** What the address of a page may hold. */
export const addressParams = (page: string, params: RouteParams = {}): RouteParams =>
  Object.fromEntries(paramsOf(page).filter(({ id, location }) => location !== DefType.CONFIG && params[id] != null)
    .map(({ id }) => [id, params[id]]))

/** What the pages of this visit were handed in memory, by their addresses. */
const handed = new Map<string, RouteParams>()
forgetWithMember({ forget: () => handed.clear() })
const addressOf = (page: string, params: RouteParams) => router.stateService.href(page, params, { inherit: false })!

router.transitionService.onSuccess({}, (change) => {
  const page = change.to().name!
  const params = change.params()
  const own = paramsOf(page).filter((param) => param.location === DefType.CONFIG && !param.isDefaultValue(params[param.id]))
  if (own.length) handed.set(addressOf(page, params), Object.fromEntries(own.map(({ id }) => [id, params[id]])))
  else handed.delete(addressOf(page, params))
})

/** The parameters of a page that an address names, with what it was handed. */
function pageAgain(page: string, params: RouteParams): RouteParams {
  const own = addressParams(page, params)
  return handed.size ? { ...own, ...handed.get(addressOf(page, own)) } : own
}

// The browser's own "Back" knows only the address. Behind the guard, so that nobody is led past it.
router.transitionService.onStart({}, (change) => {
  const page = change.to().name!
  if (change.options().source !== 'url' || !handed.has(addressOf(page, change.params()))) return
  return router.stateService.target(page, pageAgain(page, change.params()), { inherit: false })
}, { priority: 50 })

/** The way back that a page with these parameters has. */
export function wayBackIn({ params }: RouteParams): BackParams {
  const record = decodeParams(params) as BackParams
  return record.back ? { ...record, params: pageAgain(record.back, record.params ?? {}) } : record
}
/** That of the page on the screen. */
export const readWayBack = () => wayBackIn(router.globals.params)
/** That of the page to which a way back leads. */
export const levelBefore = ({ params = {} }: BackParams): BackParams => wayBackIn(params)

/** The level at which the flow has started that a page belongs to, if it belongs to one. */
export function startOfFlow(level = readWayBack()): BackParams | undefined {
  while (!level.finalSuccessState && level.successState !== '' && level.params?.params) level = levelBefore(level)
  return level.finalSuccessState ? level : undefined
}

/** For an address. */
export const encodeWayBack = (record: BackParams): string =>
  encodeParams(record.back ? { ...record, params: addressParams(record.back, record.params) } : record)
