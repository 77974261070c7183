import type { RouteParams } from '@/core/routes'

/** One level of the way back. Its `params` hold the level before, so the whole way travels in the address. */
export interface BackParams {
  back?: string
  params?: RouteParams
  successState?: string
  finalSuccessState?: string
  [extra: string]: unknown
}

export const encodeParams = (record: unknown): string => encodeURIComponent(JSON.stringify(record) ?? '')

/** Whatever can't be read, or is no record, counts as an empty one. */
export function decodeParams(text: unknown): BackParams {
  try {
    const record: unknown = JSON.parse(decodeURIComponent(text as string))
    return record && typeof record === 'object' && !Array.isArray(record) ? record as BackParams : {}
  } catch {
    return {}
  }
}

/** Whether a screen was reached from another one that it can lead back to. */
export function isBack(stateLike: { params?: RouteParams }): boolean {
  const { back } = decodeParams(stateLike.params?.params)
  return !!back && back !== 'login' && back !== 'dashboard'
}

/** A value from the state's own parameters, else from its back record. */
export const findParam = (params: RouteParams, key: string): unknown => params[key] ?? decodeParams(params.params)[key]

export interface FinalSuccessTarget { state?: string, params: unknown, previousParams?: unknown }

/** Walks back to the screen that started a flow of several steps. */
export function findFinalSuccessState(record: BackParams): FinalSuccessTarget {
  let level = record
  let previousParams: unknown
  while (!level.finalSuccessState && level.params) {
    previousParams = level.params.params
    level = decodeParams(previousParams)
  }
  return { state: level.finalSuccessState, params: level.params ? level.params.params : {}, previousParams }
}
