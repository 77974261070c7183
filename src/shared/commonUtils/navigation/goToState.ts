/*
 * Opens a screen together with an encoded record of the one being left. Each record holds the left
 * screen's parameters, including that screen's own record, so the levels nest and `goBackToState`
 * can undo them one by one.
 */
import type { RouteParams } from '@/core/routes'
import { plainParams, router } from '@/core/router'
import { captureException } from '../errors/captureException'
import { mergeDeep } from '../records/mergeDeep'
import { decodeParams, encodeParams } from './backParams'
import type { BackParams } from './backParams'

export interface Extras { successState?: string, finalSuccessState?: string, next_param?: unknown, [name: string]: unknown }

/** The target's parameters with the record of where the member came from. */
export function withBackRecord(
  state: string, toParams: RouteParams = {}, backState?: string, backParams?: RouteParams, extras?: Extras,
  skipBackRecord = false,
): RouteParams {
  const left = backParams && plainParams(backParams)
  const before = decodeParams(left?.params)
  // Without a new `successState`, the one from the earlier record is carried on.
  let record: BackParams = { back: backState, params: left, successState: extras?.successState ?? before.successState }
  try {
    record = mergeDeep(record, extras)
  } catch (error) {
    // The error is only reported, so a failing merge doesn't keep the screen from opening.
    captureException('Common Utils | goToState:  ', { error: JSON.stringify(error) })
  }

  const target = { ...toParams }
  // A pending `next` travels along until its own screen is opened: if it is `kinfold`, a move to
  // `onboarding` passes it on and one to `kinfold` doesn't.
  if (left?.next && left.next !== state) {
    target.next = left.next
    if (extras?.next_param) target.next_param = encodeParams(extras.next_param)
  }
  // A target that brings its own `params` keeps them.
  if (!skipBackRecord && !target.params) target.params = encodeParams(record)
  return target
}

/** Opens a screen and leaves it the way back to `backState`. */
export function goToState(
  state: string, toParams?: RouteParams, backState?: string, backParams?: RouteParams, extras?: Extras,
  reload = false, skipBackRecord = false, options: object = {},
) {
  return router.stateService.go(
    state, withBackRecord(state, toParams, backState, backParams, extras, skipBackRecord),
    reload ? { ...options, reload: true } : options,
  )
}
