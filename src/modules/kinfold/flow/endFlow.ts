import { leadBack } from '@/core/openPage'
import { refusalsOf } from '@/core/rest/refusals'
import { encodeParams, encodeWayBack, readWayBack, startOfFlow } from '@/core/wayBack'

/** Everything is done: on with the screen where the flow of several pages began, which asks for the new lists. */
export function goToAddMemberFlowFinalSuccessState(tab?: 'family' | 'friends') {
  const flow = startOfFlow()
  // Whoever opened the form by its address or beside itself doesn't want to be there again.
  const start = (flow ?? readWayBack()).back === 'add_kinfold_member' ? {} : flow
  void leadBack('kinfold', { tab: tab ?? 'family' }, {
    to: start, reload: !!start, replace: true, with: start && tab ? { tab } : {},
  })
}

/** Nothing came of it: back over all pages of the flow. */
export const leaveFlow = () => void leadBack('kinfold', {}, { to: startOfFlow() ?? {} })

/** A flow that begins on a page of one member ends where that page was opened from. */
export function endingBefore() {
  const record = readWayBack()
  return { params: encodeWayBack({ ...record, finalSuccessState: record.back }) }
}

/** What the platform refuses of a person stands under the fields of the form before. Answers whether there is any of it. */
export function showRefusedPerson(error: unknown): boolean {
  const { '': general, signature, ...ofPerson } = refusalsOf(error)
  if (general || signature || !Object.keys(ofPerson).length) return false
  void leadBack('kinfold', {}, { with: { errorOccurred: encodeParams(ofPerson) } })
  return true
}
