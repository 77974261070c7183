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

/** Where the flow began. `{}` if that is the form for somebody new, as nobody wants to return to it. */
function startOfAdding() {
  const flow = startOfFlow()
  return (flow ?? readWayBack()).back === 'add_kinfold_member' ? {} : flow
}

/** After the last step: back to the screen where the flow began, which reloads its lists. */
export function goToAddMemberFlowFinalSuccessState(tab?: 'family' | 'friends') {
  const start = startOfAdding()
  return leadBack('kinfold', { tab: tab ?? 'family' }, {
    to: start, reload: !!start, replace: true, with: start && tab ? { tab } : {},
  })
}

/** Confirms that somebody has an account now. Resolves when the next page opens: until then the form must not add them again. */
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
 * For pages that add somebody: waits while an earlier attempt is still
 * being sent. If that fails, the page opens; otherwise the flow ends.
 */
export async function unlessAdded() {
  if (!getKinfoldInviteData() || !isSendingAnything()) return
  const page = latestTarget
  await new Promise<void>((arrived) => { whenSent(arrived) })
  if (getKinfoldInviteData()) return
  if (latestTarget === page) void goToAddMemberFlowFinalSuccessState()
  return new Promise<never>(() => {})
}

/** Gives up the flow: goes back over all its pages. */
export const leaveFlow = () => void leadBack('kinfold', {}, { to: startOfAdding() ?? {} })

/** What to do after a failure, by its status: the sharing or invitation has ended, or the member may not see it any more. */
export const gone: Record<number, () => void> = {
  [NOT_FOUND]() {
    // The cached list still has the person, so clear it.
    Orvia.services.kinfoldService.clearKinfoldPromises()
    void leaveFor('kinfold', { tab: 'family' }, { replace: true })
  },
  [FORBIDDEN_CODE]: () => { void leaveFor('dashboard', {}, { replace: true }) },
}
export function leaveIfGone(error: ApiError): never {
  gone[error.status]?.()
  throw error
}

/** Way back for a flow that begins on a member's page: it ends on the page before that one. */
export function endingBefore() {
  const record = readWayBack()
  return { params: encodeWayBack({ ...record, finalSuccessState: record.back }) }
}

/** Shows refusals about the person in the form before. Returns whether there were any. */
export function showRefusedPerson(error: unknown): boolean {
  const { '': general, signature, ...ofPerson } = refusalsOf(error)
  if (general || signature || !Object.keys(ofPerson).length) return false
  void leadBack('kinfold', {}, { with: { errorOccurred: ofPerson } })
  return true
}
