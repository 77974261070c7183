/*
 * Leads back along the encoded record, over one screen or two, and opens the fallback when the
 * record names no registered state.
 */
import type { TransitionOptions } from '@uirouter/core'
import type { RouteParams } from '@/core/routes'
import { router } from '@/core/router'
import { mergeDeep } from '../records/mergeDeep'
import { decodeParams } from './backParams'

/** Back to the screen that the encoded record names, else to the fallback. */
export function goBackToState(
  encodedBackParams: unknown, fallbackState: string, fallbackParams: RouteParams = {}, extraParams?: RouteParams,
  options?: TransitionOptions,
) {
  const { back, params = {} } = decodeParams(encodedBackParams)
  // The name comes from encoded text, so it is looked up first. `extraParams` count for the way
  // back only, not for the fallback.
  return back && router.stateRegistry.get(back)
    ? router.stateService.go(back, mergeDeep(params, extraParams), options)
    : router.stateService.go(fallbackState, fallbackParams, options)
}

/** Back over two screens. */
export function doubleBackToState(encodedBackParams: unknown, fallbackState: string, fallbackParams?: RouteParams) {
  // The record's `params` are those of the previous screen, and their own `params` hold the record
  // before that.
  const inner = decodeParams(encodedBackParams).params?.params
  if (inner) void goBackToState(inner, fallbackState, fallbackParams)
  else void router.stateService.go(fallbackState, fallbackParams)
}
