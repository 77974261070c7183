import { leadBack, pathWithWayBack, withWayBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import { encodeParams, encodeWayBack, startOfFlow, wayBackIn } from '@/core/wayBack'
import type { BackParams } from '@/core/wayBack'

// For views from outside packages, which may pass null for missing values. The app's own screens use `core/openPage`.

export function goToState(
  state: string, toParams?: RouteParams | null, back?: string | null, backParams?: RouteParams | null,
  extras?: BackParams & { next_param?: unknown } | null, reload?: boolean | null, skipBackRecord?: boolean | null, options?: object | null,
) {
  const { next, params } = withWayBack(state, toParams ?? {}, { ...extras, back: extras?.back ?? back ?? undefined, params: { ...backParams, ...extras?.params } })
  // A page that opens itself keeps the parameters that are missing here, such as its way back in `params`.
  return router.stateService.go(state, {
    ...toParams, ...next ? { next } : {}, ...next && extras?.next_param ? { next_param: encodeParams(extras.next_param) } : {},
    ...skipBackRecord ? {} : { params },
  }, reload ? { ...options, reload } : options ?? {})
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

const pathFrom = (path: string, back?: string) => back ? pathWithWayBack(path, { back, params: router.globals.params }) : `#${path}`

/** An address on the web portal, for what the phone app opens outside itself. */
export const prepareWebappSiteURL = (path: string, back?: string): string =>
  `${Orvia.rootScope.APP_URLS?.webapp_domain ?? ''}/${pathFrom(path, back).slice(1)}`

/** The address of a screen in this app, with the way back to `back`. */
export const prepareInternalURL = (path: string, back?: string): string => location.href.split('#')[0] + pathFrom(path, back)

export function completeTask(path?: string, back?: string) { if (path) location.href = prepareInternalURL(path, back) }
