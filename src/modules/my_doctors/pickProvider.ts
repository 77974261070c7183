import { mayChange } from '@/core/guard/mayChange'
import { leadBack } from '@/core/openPage'
import type { Going } from '@/core/openPage'
import { encodeWayBack, levelBefore, startOfFlow } from '@/core/wayBack'
import type { BackParams } from '@/core/wayBack'

/** Screens that open a search to have a provider picked. */
const WAITING = [
  'clinical_summary', 'quiz_base', 'journey_quiz_questions', 'medication_details', 'medications', 'add_medicine', 'care_need_detail',
  'care_need_detail_page',
]

/** `wayBack` leads back from the search. Its `successState` is the screen that waits for a provider. */
export function pickProvider(wayBack: BackParams) {
  const { successState = '' } = wayBack
  const isPicking = mayChange('doctors') && WAITING.includes(successState)
  return {
    isPicking, isForQuiz: successState === 'journey_quiz_questions',
    // The waiting screen may be several searches back.
    hand: (provider: Picked) => handProvider(provider, startOfFlow(wayBack) ?? wayBack),
  }
}

interface Picked { id: number, user: { full_name: string } }

/** Hands the provider to the waiting screen, which reopens as it was left. */
export function handProvider({ id, user: { full_name } }: Picked, waiting: BackParams, change?: Going) {
  const { back, fromModal, fromTo, params } = waiting
  const wayBack = { ...levelBefore(waiting), doctorData: { physician: { id, user: { full_name } } }, fromModal, fromTo }
  void leadBack('doctors_list', {}, {
    to: { back, params: { ...params, params: encodeWayBack(wayBack) } },
    with: back === 'care_need_detail_page' ? { isShowModal: true } : {}, ...change,
  })
}

declare module '@/core/wayBack' {
  interface BackParams {
    /** The provider that the member has just picked or added. */
    doctorData?: { physician: Picked }
    /** The form that waits for the provider, and the one that it was opened from. */
    fromTo?: string
    fromModal?: string | null
  }
}
