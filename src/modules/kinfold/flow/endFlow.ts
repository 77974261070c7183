import { Orvia } from '@/core/orvia'
import { plainParams, router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import { decodeParams, encodeParams, findFinalSuccessState } from '@/shared/commonUtils/navigation/backParams'
import { goBackToState } from '@/shared/commonUtils/navigation/goBackToState'

const here = () => plainParams(router.globals.params)
const start = () => findFinalSuccessState({ params: here() })

/** Everything is done: on with the screen where the flow of several pages began, which asks for the new lists. */
export function goToAddMemberFlowFinalSuccessState(tab?: 'family' | 'friends') {
  Orvia.services.kinfoldService.clearKinfoldPromises()
  const { previousParams, state } = start()
  if (state) void router.stateService.go(state, { ...decodeParams(previousParams).params, ...tab && { tab } }, { reload: true })
  else void goBackToState(here().params, 'kinfold', { tab: tab ?? 'family' })
}

/** Nothing came of it: back over all pages of the flow. */
export const leaveFlow = () => { void goBackToState(start().previousParams, 'kinfold') }

/** A flow that begins on a page of one member ends where that page was opened from. */
export function endingBefore(params: RouteParams): RouteParams {
  const record = decodeParams(params.params)
  return { ...params, params: encodeParams({ ...record, finalSuccessState: record.back }) }
}
