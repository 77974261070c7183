import { DefType } from '@uirouter/core'
import type { RouteParams } from './routes'
import { router } from './router'
import { forgetWithMember } from './storage/forgetWithMember'

/*
  The address of every page says where the member came from: its parameter `params` has the name and the parameters of the
  page before, among them that page's own `params`. So "Back" leads all the way, even after a reload.

  Parameters that a route has in `params` but not in `url` are handed over in memory. They may be a lab result or a
  password, so they never stand in an address, and no link can set them. "Back" restores them until a reload, a sign-out
  or a switch to another member. Afterwards the page opens without them.
*/

/** One level of the way back. Pages that need more fields declare them in their own files. */
export interface BackParams {
  back?: string
  params?: RouteParams
  /** The page to return to with what a later page has chosen. Later levels inherit it. Empty: the flow has ended. */
  successState?: string
  /** Set on the level where a flow of several pages has started, and to which it returns. */
  finalSuccessState?: string
}

export const encodeParams = (record: unknown): string => encodeURIComponent(JSON.stringify(record) ?? '')

/** Anything that can't be decoded counts as an empty record. */
export function decodeParams(text: unknown): Record<string, unknown> {
  try {
    const record: unknown = JSON.parse(decodeURIComponent(text as string))
    return record && typeof record === 'object' && !Array.isArray(record) ? record as Record<string, unknown> : {}
  } catch {
    return {}
  }
}

const paramsOf = (page: string) => router.stateRegistry.get(page)?.$$state!().parameters() ?? []

/** The parameters that a page's address may hold. */
export const addressParams = (page: string, params: RouteParams = {}): RouteParams =>
  Object.fromEntries(paramsOf(page).filter(({ id, location }) => location !== DefType.CONFIG && params[id] != null)
    .map(({ id }) => [id, params[id]]))

/** Parameters handed over in memory, by the address of their page. */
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

/** A page's parameters from its address, with those handed over in memory. */
function pageAgain(page: string, params: RouteParams): RouteParams {
  const own = addressParams(page, params)
  return handed.size ? { ...own, ...handed.get(addressOf(page, own)) } : own
}

// The browser's "Back" only knows the address, so add the parameters that
// were handed over in memory. Runs after the guard, which it mustn't bypass.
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
export const readWayBack = () => wayBackIn(router.globals.params)
/** The way back of the page to which the given way back leads. */
export const levelBefore = ({ params = {} }: BackParams): BackParams => wayBackIn(params)

/** The level where the current flow has started. Undefined outside a flow. */
export function startOfFlow(level = readWayBack()): BackParams | undefined {
  while (!level.finalSuccessState && level.successState !== '' && level.params?.params) level = levelBefore(level)
  return level.finalSuccessState ? level : undefined
}

export const encodeWayBack = (record: BackParams): string =>
  encodeParams(record.back ? { ...record, params: addressParams(record.back, record.params) } : record)
