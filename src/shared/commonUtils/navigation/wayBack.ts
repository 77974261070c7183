import { leadBack, openPath, pathWithWayBack, withWayBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import { encodeParams, encodeWayBack, startOfFlow, wayBackIn } from '@/core/wayBack'
import type { BackParams } from '@/core/wayBack'

// Screens open pages with `core/openPage`. Views from outside packages know the same by these names.

export function goToState(
  state: string, toParams?: RouteParams, back?: string, backParams?: RouteParams,
  { next_param, ...extras }: BackParams & { next_param?: unknown } = {}, reload = false, skipBackRecord = false, options: object = {},
) {
  const { next, params } = withWayBack(state, toParams, { back, ...extras, params: { ...backParams, ...extras.params } })
  return router.stateService.go(state, {
    ...toParams, next, next_param: next && next_param ? encodeParams(next_param) : toParams?.next_param,
    params: skipBackRecord ? toParams?.params : params,
  }, reload ? { ...options, reload } : options)
}

export const goBackToState = (encoded: unknown, fallback: string, params?: RouteParams, extraParams?: RouteParams) =>
  leadBack(fallback, params, { to: wayBackIn({ params: encoded }), with: extraParams })

export function doubleBackToState(encoded: unknown, fallback: string, params?: RouteParams) {
  void leadBack(fallback, params, { to: wayBackIn({ params: encoded }), further: true })
}

export function findFinalSuccessState(record: BackParams) {
  const level = startOfFlow(record)
  return { state: level?.finalSuccessState, params: level?.params?.params ?? {}, previousParams: level && level !== record ? encodeWayBack(level) : undefined }
}

/** Whether a screen was reached from another one that it can lead back to. */
export function isBack({ params }: { params?: RouteParams }): boolean {
  const { back } = wayBackIn(params ?? {})
  return !!back && back !== 'login' && back !== 'dashboard'
}

/** A value from the state's own parameters, else from its way back. */
export const findParam = (params: RouteParams, key: string): unknown =>
  params[key] ?? (wayBackIn(params) as RouteParams)[key]

/** An address on the web portal, for what the phone app opens outside itself. */
export const prepareWebappSiteURL = (path: string): string => `${Orvia.rootScope.APP_URLS?.webapp_domain ?? ''}/${path}`

/** The address of a screen in this app, with the way back to `back`. */
export const prepareInternalURL = (path: string, back?: string): string => location.href.split('#')[0]
  + (back ? pathWithWayBack(path, { back, params: router.globals.params }) : `#${path}`)

export function completeTask(path?: string) { if (path) openPath(path) }
