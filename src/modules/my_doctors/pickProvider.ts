import { mayChange } from '@/core/guard/mayChange'
import type { Services } from '@/core/orvia'
import { plainParams, router } from '@/core/router'
import type { ProviderUser } from './providerRecords'

/** Screens that open a search to have a provider picked. */
const WAITING = [
  'clinical_summary', 'quiz_base', 'journey_quiz_questions', 'medication_details', 'medications', 'add_medicine', 'care_need_detail',
  'care_need_detail_page',
]
/** Only their way back knows which of them it was. */
const OF_MANY = ['quiz_base', 'journey_quiz_questions', 'care_need_detail_page']

/** `wayBack` is the search's own: it names the screen that waits. */
export function pickProvider({ commonUtils }: Services, wayBack: unknown) {
  const record = commonUtils.decodeParams(wayBack)
  const { successState: state = '' } = record
  // The search may have been left for the one that comes before writing a provider down.
  const flow = commonUtils.findFinalSuccessState(record)
  const entrance = (flow.state && flow.previousParams) ?? wayBack
  const { careNeedId, fromModal, fromTo, memberPharmaceuticalId, typeOfModal } = commonUtils.decodeParams(entrance)
  const asks = ['clinical_summary', 'care_need_detail_page'].includes(state)

  /** The screen goes on with the provider filled in. */
  function hand(physician: { id: number, user: ProviderUser }) {
    const doctorData = { physician }
    if (OF_MANY.includes(state)) {
      return void commonUtils.goBackToState(entrance, 'doctors_list', {}, {
        doctorData, typeOfModal, newDoctorAdded: physician.id, ...asks && { isShowModal: true },
      })
    }
    const { current, params } = router.globals
    const isMedicine = state === 'medication_details'
    void commonUtils.goToState(
      state, careNeedId ? { careNeedId } : isMedicine ? { memberPharmaceuticalId } : {}, current.name, { ...plainParams(params), fromTo, fromModal },
      { doctorData, typeOfModal, ...isMedicine && { editMedicationModal: true }, ...asks && { isShowModal: true } })
  }

  const isPicking = mayChange('doctors') && WAITING.includes(state)
  return { isPicking, isForQuiz: isPicking && state === 'journey_quiz_questions', hand }
}
