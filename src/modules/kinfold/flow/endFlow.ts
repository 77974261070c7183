import { OV_CONSTANTS } from '@/core/constants'
import { latestTarget } from '@/core/guard/wantedPage'
import { leadBack, leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { router } from '@/core/router'
import { isSendingAnything, whenSent } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { encodeWayBack, readWayBack, startOfFlow } from '@/core/wayBack'
import { getKinfoldInviteData } from './inviteDraft'

const { settings: { FORBIDDEN_CODE, NOT_FOUND } } = OV_CONSTANTS

/** Whoever opened the form by its address or beside itself doesn't want to be there again. */
function startOfAdding() {
  const flow = startOfFlow()
  return (flow ?? readWayBack()).back === 'add_kinfold_member' ? {} : flow
}

/** Everything is done: on with the screen where the flow of several pages began, which asks for the new lists. */
export function goToAddMemberFlowFinalSuccessState(tab?: 'family' | 'friends') {
  const start = startOfAdding()
  return leadBack('kinfold', { tab: tab ?? 'family' }, {
    to: start, reload: !!start, replace: true, with: start && tab ? { tab } : {},
  })
}

/** For whoever has an account now. Ends when the next page opens: until then the form behind it must not add them again. */
export async function tellOfAdded(title: string, text: string, category?: string) {
  const { commonUtils, kinfoldService } = Orvia.services
  const { name } = router.globals.current
  await new Promise<void>((ended) => {
    commonUtils.thumbsUpModal(title, text, translate('Got It!'), undefined, undefined, undefined, ended)
  })
  const modal = await kinfoldService.showDidYouKnowKFModal()
  await modal?.result.catch(() => {})
  if (latestTarget !== name) return
  await goToAddMemberFlowFinalSuccessState(category === OV_CONSTANTS.KINFOLD_OTHER_RELATION ? 'friends' : 'family').catch(() => {})
}

/**
 * For the pages that add somebody. Whoever comes back to one while the person is on their way can't add them again: it opens once
 * that has failed, and otherwise everything is done.
 */
export async function unlessAdded() {
  if (!getKinfoldInviteData() || !isSendingAnything()) return
  const page = latestTarget
  await new Promise<void>((arrived) => { whenSent(arrived) })
  if (getKinfoldInviteData()) return
  if (latestTarget === page) void goToAddMemberFlowFinalSuccessState()
  return new Promise<never>(() => {})
}

/** Nothing came of it: back over all pages of the flow. */
export const leaveFlow = () => void leadBack('kinfold', {}, { to: startOfAdding() ?? {} })

/** The sharing or the invitation has ended meanwhile, or the member may not see it any more. */
export const gone: Record<number, () => void> = {
  [NOT_FOUND]() {
    // The list that led here still has them.
    Orvia.services.kinfoldService.clearKinfoldPromises()
    void leaveFor('kinfold', { tab: 'family' }, { replace: true })
  },
  [FORBIDDEN_CODE]: () => { void leaveFor('dashboard', {}, { replace: true }) },
}
export function leaveIfGone(error: ApiError): never {
  gone[error.status]?.()
  throw error
}

/** A flow that begins on a page of one member ends where that page was opened from. */
export function endingBefore() {
  const record = readWayBack()
  return { params: encodeWayBack({ ...record, finalSuccessState: record.back }) }
}

/** What the platform refuses of a person stands under the fields of the form before. Answers whether there is any of it. */
export function showRefusedPerson(error: unknown): boolean {
  const { '': general, signature, ...ofPerson } = refusalsOf(error)
  if (general || signature || !Object.keys(ofPerson).length) return false
  void leadBack('kinfold', {}, { with: { errorOccurred: ofPerson } })
  return true
}
