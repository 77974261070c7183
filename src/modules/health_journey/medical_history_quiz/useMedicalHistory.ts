import { computed, reactive, watch } from 'vue'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { useForm } from '@/shared/forms/useForm'
import { getAnswers } from '../quiz_forms'
import { hasCategory, medicalHistoryOf, payloadOf } from './medicalHistory'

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
  const newest = latest()

  const received = loading(async () => medicalHistoryOf(await medicalService.getMedicalQuestionnaire()))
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
    apiError: undefined as Markup | undefined,
    changeQuestion, editMedicalHistory, updateMedicalHistory,
  })

  watch(() => received.data, (history) => {
    if (history) vm.screen = !canChange || (history.isKnown && !isEdit) ? 'answers' : 'questions'
  })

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
  function editMedicalHistory() {
    vm.screen = 'questions'
    vm.step = CONDITIONS
    vm.form.reset()
  }
  async function updateMedicalHistory() {
    vm.apiError = undefined
    try {
      await newest(medicalService.submitMedicalQuestionnaire(payloadOf(received.data!)))
      onSaved()
    } catch {
      vm.apiError = translateMarkup('An error occurred while submitting medical history quiz. Please try again. If problem persists, contact administrator.')
    }
  }
  return vm
}
export type MedicalHistoryQuiz = ReturnType<typeof useMedicalHistory>
