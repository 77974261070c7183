import { mayChange } from '@/core/guard/mayChange'
import type { Services } from '@/core/orvia'
import { plainParams, router } from '@/core/router'
import type { ProviderUser } from './providerRecords'

/** Screens that open a search to have a provider picked. */
const WAITING = [
  'clinical_summary', 'quiz_base', 'journey_quiz_questions', 'medication_details', 'medications', 'add_medicine', 'care_need_detail_page',
]
/** Only their way back knows which of them it was. */
const OF_MANY = ['quiz_base', 'journey_quiz_questions', 'care_need_detail_page']

/** `wayBack` is the search's own: it names the screen that waits. */
export function pickProvider({ commonUtils }: Services, wayBack: unknown) {
  const { fromModal, fromTo, memberPharmaceuticalId, successState: state = '', typeOfModal } = commonUtils.decodeParams(wayBack)
  const asks = ['clinical_summary', 'care_need_detail_page'].includes(state)

  /** The screen goes on with the provider filled in. */
  function hand(physician: { id: number, user: ProviderUser }) {
    const doctorData = { physician }
    if (OF_MANY.includes(state)) {
      return void commonUtils.goBackToState(wayBack, 'doctors_list', {}, {
        doctorData, typeOfModal, newDoctorAdded: physician.id, ...asks && { isShowModal: true },
      })
    }
    const { current, params } = router.globals
    const isMedicine = state === 'medication_details'
    void commonUtils.goToState(
      state, isMedicine ? { memberPharmaceuticalId } : {}, current.name, { ...plainParams(params), fromTo, fromModal },
      { doctorData, typeOfModal, ...isMedicine && { editMedicationModal: true }, ...asks && { isShowModal: true } })
  }

  const isPicking = mayChange('doctors') && WAITING.includes(state)
  return { isPicking, isForQuiz: isPicking && state === 'journey_quiz_questions', hand }
}
