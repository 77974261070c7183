import { computed, reactive, watch } from 'vue'
import { backBySteps } from '@/core/backBySteps'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { draftOf } from '@/core/storage/draft'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { getAnswers } from '../quiz_forms'
import { hasCategory, medicalHistoryOf, payloadOf } from './medicalHistory'
import type { MedicalHistory } from './medicalHistory'

interface Options {
  /** Conditions and surgeries alone, as the dialog asks them. */
  isShort?: boolean
  /** Shows the questions to those, too, who have answered before. */
  isEdit?: boolean
  canChange?: boolean
  onSaved(): void
}
const CONDITIONS = 1
const DIAGNOSES = 2
const SURGERIES = 3
const ALLERGIES = 4

/** The medical history in steps, for its page and its dialog. */
export function useMedicalHistory({ canChange = true, isEdit = false, isShort = false, onSaved }: Options) {
  const { medicalService } = Orvia.services
  const draft = draftOf<{ history: MedicalHistory, step: number, isConfirming: boolean }>('medical_history')

  const received = loading(async () => {
    const onRecord = medicalHistoryOf(await medicalService.getMedicalQuestionnaire())
    return isShort ? onRecord : draft.get()?.history ?? onRecord
  })
  const vm = reactive({
    isShort, canChange, form: useForm(), received,
    failure: translateMarkup('An error occurred while getting medical history quiz. [[aTag]] Please refresh [[aTagEnd]]. If problem persists, contact administrator.'),
    screen: 'answers' as 'questions' | 'answers' | 'confirm',
    step: CONDITIONS,
    summary: computed(() => {
      const history = received.data
      return history && getAnswers({
        ...history, otherDiseases: history.hasOtherDiseases.selected ? history.otherDiseases : [],
        otherSurgeries: history.hasOtherSurgeries.selected ? history.otherSurgeries : [],
        otherAllergies: history.hasOtherAllergies.selected ? history.otherAllergies : [],
      })
    }),
    saving: sending(() => translateMarkup(
      'An error occurred while submitting medical history quiz. Please try again. If problem persists, contact administrator.'), { mayRepeat: true }),
    changeQuestion, editMedicalHistory, updateMedicalHistory,
  })

  const isConfirming = computed(() => vm.screen === 'confirm')
  watch(() => received.data, (history) => {
    if (!history) return
    const begun = isShort ? undefined : draft.get()
    vm.screen = !canChange || (history.isKnown && !isEdit && !begun) ? 'answers' : begun?.isConfirming ? 'confirm' : 'questions'
    vm.step = begun?.step ?? CONDITIONS
    if (!isShort) draft.keep(() => ({ history, step: vm.step, isConfirming: isConfirming.value }))
  })
  if (!isShort) backBySteps(() => vm.screen === 'answers' || (vm.screen === 'questions' && vm.step === CONDITIONS), back)

  /** The diagnoses are asked for only where a category is ticked. */
  function changeQuestion(forward: boolean): void | Promise<void> {
    const history = received.data!
    if (forward && vm.step === (isShort ? SURGERIES : ALLERGIES)) {
      if (history.isKnown) return updateMedicalHistory()
      vm.screen = 'confirm'
      return
    }
    const next = vm.step + (forward ? 1 : -1)
    vm.step = next === DIAGNOSES && !hasCategory(history) ? next + (forward ? 1 : -1) : next
    vm.form.reset()
  }
  function back() {
    if (vm.saving.isSending) return
    if (vm.screen === 'confirm') vm.screen = 'questions'
    else void changeQuestion(false)
  }
  function editMedicalHistory() {
    vm.screen = 'questions'
    vm.step = CONDITIONS
    vm.form.reset()
  }
  function updateMedicalHistory() {
    const payload = payloadOf(received.data!)
    return vm.saving.send(async () => {
      await medicalService.submitMedicalQuestionnaire(payload)
      draft.forget()
    }, onSaved, { success: translate('Your answers have been saved.') })
  }
  return vm
}
export type MedicalHistoryQuiz = ReturnType<typeof useMedicalHistory>
