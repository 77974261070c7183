import { computed, reactive, shallowRef, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { draftOf } from '@/core/storage/draft'
import { translateMarkup } from '@/core/texts/markup'
import { plainText } from '@/core/texts/plainText'
import { translate } from '@/core/texts/texts'
import { whenBackInFront } from '@/core/whenBackInFront'
import { cloneObject } from '@/shared/commonUtils/text/cloneObject'
import { useSteps } from '@/shared/questionnaire/useSteps'
import type { Place } from '@/shared/questionnaire/useSteps'
import { getAnswers } from '../quiz_forms'
import { hasCategory, medicalHistoryOf, overRecord, payloadOf, saysSame, withNewest } from './medicalHistory'
import type { MedicalHistory } from './medicalHistory'

interface Options {
  /** Only conditions and surgeries, as in the dialog. */
  isShort?: boolean
  dialog?: object
  /** Opens the questions, even if the member has answered before. */
  isEdit?: boolean
  canChange?: boolean
  onSaved(): void
}
const CONDITIONS = 1
const DIAGNOSES = 2
const SURGERIES = 3
const ALLERGIES = 4

const byName = (conditions: MedicalHistory['conditions']) =>
  Object.fromEntries(Object.entries(conditions).sort(([one], [other]) => one < other ? -1 : 1))

export function useMedicalHistory({ canChange = true, dialog, isEdit = false, isShort = false, onSaved }: Options) {
  const { medicalService } = Orvia.services
  const draft = isShort ? undefined : draftOf<Place & { history: MedicalHistory, before: MedicalHistory[] }>('medical_history')
  /** Error messages in the dialog are plain text: their link to refresh the page would close the dialog. */
  const worded = (text: string) => isShort ? plainText(translateMarkup(text).html) : translateMarkup(text)

  async function ask(): Promise<MedicalHistory> {
    const onRecord = medicalHistoryOf(await medicalService.getMedicalQuestionnaire())
    // With `hasAllergies` undefined, no allergies are sent, so those on record stay.
    return isShort ? { ...onRecord, conditions: byName(onRecord.conditions), hasAllergies: undefined } : onRecord
  }
  /** The record as it was loaded, and each version sent since. */
  const before = shallowRef<MedicalHistory[]>([])
  function startFrom(onRecord: MedicalHistory) {
    const newest = payloadOf(onRecord)
    // The draft is merged into the newest record, and dropped once the record has the same answers.
    const isOther = draft?.startFrom([onRecord.isKnown, newest], (begun) => saysSame(payloadOf(begun.history), newest) ? undefined : begun)
    const begun = draft?.get()
    if (begun) draft!.set({ ...begun, ...overRecord(onRecord, begun) })
    before.value = draft?.get()?.before ?? [cloneObject(onRecord)]
    return isOther
  }
  const received = loading(async () => {
    const onRecord = await ask()
    startFrom(onRecord)
    return draft?.get()?.history ?? onRecord
  })
  draft?.whenTaken(() => received.load())
  // Changes from another device show when this tab is in front again, unless a draft was begun here.
  if (draft) whenBackInFront(ask, (onRecord) => {
    if (!draft.get() && !saving.isSending && startFrom(onRecord)) received.data = onRecord
  })
  const saving = sending(() => worded(
    'An error occurred while submitting medical history quiz. [[aTag]] Please refresh [[aTagEnd]]. If problem persists, contact administrator.'), { mayRepeat: true })
  const pages = computed(() => [
    CONDITIONS, ...received.data && hasCategory(received.data) ? [DIAGNOSES] : [], SURGERIES, ...isShort ? [] : [ALLERGIES],
  ])
  const steps = useSteps({ sending: saving, dialog, count: () => pages.value.length })
  const vm = reactive({
    isShort, canChange, received, saving, ...steps,
    page: computed(() => pages.value[steps.step.value - 1]!),
    isLast: computed(() => steps.step.value === pages.value.length),
    failure: worded('An error occurred while getting medical history quiz. [[aTag]] Please refresh [[aTagEnd]]. If problem persists, contact administrator.'),
    summary: computed(() => {
      const history = received.data
      return history && getAnswers({
        ...history, otherDiseases: history.hasOtherDiseases.selected ? history.otherDiseases : [],
        otherSurgeries: history.hasOtherSurgeries.selected ? history.otherSurgeries : [],
        otherAllergies: history.hasOtherAllergies.selected ? history.otherAllergies : [],
      })
    }),
    changeQuestion, updateMedicalHistory,
    editMedicalHistory: () => steps.turnTo(1),
  })

  let told = ''
  // The dialog keeps no draft, so it asks before changes are lost. Its form only knows the current step, so compare all answers.
  if (dialog) askToLeave(() => !!received.data && JSON.stringify(payloadOf(received.data)) !== told, dialog)

  watch(() => received.data, (history) => {
    if (!history) return
    told = JSON.stringify(payloadOf(history))
    const begun = draft?.get()
    vm.screen = !canChange || (history.isKnown && !isEdit && !begun) ? 'answers' : begun?.screen ?? 'questions'
    vm.step = begun?.step ?? 1
    draft?.keep(() => ({ history, before: before.value, step: vm.step, screen: vm.screen }), () => history)
  })

  function changeQuestion(forward: boolean) {
    if (!forward) return vm.previous()
    if (!vm.isLast) return vm.turnTo(vm.step + 1)
    return received.data!.isKnown ? updateMedicalHistory() : vm.turnTo(vm.step, 'confirm')
  }
  function updateMedicalHistory() {
    const now = cloneObject(received.data!)
    return vm.saving.send(async () => {
      const answers = await withNewest(before.value.map(payloadOf), payloadOf(now), () => ask().then(payloadOf))
      before.value = [...before.value, now]
      await medicalService.submitMedicalQuestionnaire(answers)
      draft?.forget()
    }, onSaved, {
      success: translate('Your answers have been saved.'), failure: translate('Your answers could not be saved. Please send them again.'),
      entry: () => payloadOf(received.data!),
    })
  }
  return vm
}
export type MedicalHistoryQuiz = ReturnType<typeof useMedicalHistory>
