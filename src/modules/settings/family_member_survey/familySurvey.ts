/*
 * Holds the state of the diagnosis survey, whoever answers it. Loaded answers become `categories`
 * and `hasNone`, which the form changes through the methods here. `told` turns them back into
 * answers, both to notice changes and to send them. Sending first checks the ages, then merges the
 * answers into the newest saved ones. `before` has to be renewed whenever loaded data refill the
 * form, since the checks for changes and the merge depend on it.
 */
import { computed, reactive, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { whenBackInFront } from '@/core/whenBackInFront'
import { computeAgeInDays } from '@/shared/commonUtils/dates/computeAgeInDays'
import { useForm } from '@/shared/forms/useForm'
import type { FamilyQuestionnaire, FamilyQuestionnaireAnswers } from '../family_history/familyMembers'
import { answersOf, categoriesOf, emptyRow, withNewest } from './familyDiagnoses'
import type { DiagnosisCategory, DiagnosisRow } from './familyDiagnoses'

const { API_ERROR_WITH_EMAIL, settings: { BAD_REQUEST } } = OV_CONSTANTS
const failure = (text: string) => translate(text) + translate(API_ERROR_WITH_EMAIL)
/**
 * Names a row's age field, such as "age-heart-2". The form's fields must join under the same name,
 * or `setError` can't reach them.
 */
export const ageField = ({ key }: DiagnosisCategory, { id }: DiagnosisRow) => `age-${key}-${id}`
interface Calls { load: () => Promise<FamilyQuestionnaire>, submit: (answers: FamilyQuestionnaireAnswers) => Promise<unknown> }

/** Which diagnoses a relative has had, and at what age. The member answers, or the relative. */
export function familySurvey({ load, submit }: Calls) {
  const { familyMemberSurveyFactory } = Orvia.services
  const form = useForm()

  const vm = reactive({
    questionnaire: loading(load),
    isRefused: computed((): boolean => (vm.questionnaire.error as ApiError | undefined)?.status === BAD_REQUEST),
    form,
    categories: [] as DiagnosisCategory[],
    hasNone: false,
    isEmpty: computed((): boolean => !vm.hasNone && !vm.categories.some(({ selected }) => selected)),
    isCompleted: false,
    sending: sending(() => failure('An error occurred while submitting medical history questionnaire.'), { form, mayRepeat: true }),
    loadFailure: () => failure('An error occurred while getting medical history questionnaire.'),
    ageError, tickNone, tick, addRow, removeRow, send,
  })

  // Without a chosen age or a known date of birth there is nothing to compare, so no error
  // results.
  function ageError({ age }: DiagnosisRow): string | undefined {
    const born = vm.questionnaire.data?.family_member.date_of_birth
    if (!age || !born) return undefined
    const messages: Record<string, string | false> = {}
    familyMemberSurveyFactory.diagnosisAgeChange('age', age, computeAgeInDays(born), messages)
    // The factory writes false for a possible age; callers get undefined instead.
    return messages.age || undefined
  }

  // Together with `tick`, this keeps "None of the above" and ticked categories from being set at
  // once. The rows stay, so ticking a category again brings them back.
  function tickNone(hasNone: boolean) {
    vm.hasNone = hasNone
    if (hasNone) for (const category of vm.categories) category.selected = false
  }
  function tick(category: DiagnosisCategory, isOn: boolean) {
    category.selected = isOn
    vm.hasNone = false
    // New fields show no errors before the next try to send.
    form.submitted = false
  }
  // Counts on from the last row, so ids stay unique within the category: after rows 1 and 3 comes
  // 4. At least one row must be there.
  function addRow({ rows }: DiagnosisCategory) { rows.push(emptyRow(rows.at(-1)!.id + 1)) }
  function removeRow(category: DiagnosisCategory, id: number) { category.rows = category.rows.filter((row) => row.id !== id) }

  /** Shows an error at each impossible age. Returns whether there was any. */
  function refuseAges() {
    // Unticked categories aren't sent, so their ages may be impossible.
    const wrong = vm.categories.filter(({ selected }) => selected)
      .flatMap((category) => category.rows.filter(ageError).map((row) => [ageField(category, row), ageError(row)!] as const))
    for (const [field, text] of wrong) form.setError(field, text)
    return wrong.length > 0
  }

  function send() {
    if (vm.isEmpty || refuseAges()) return
    // Taken before anything is awaited, so that changes made during sending don't slip into this
    // version.
    const answers = told()
    // The newest answers are loaded inside the callback, right before merging, to keep what was
    // saved elsewhere meanwhile.
    return vm.sending.send(async () => submit(await withNewest(before, answers, load)), () => {
      vm.isCompleted = true
      scrollTo({ top: 0 })
    })
  }

  // Passes the loaded record along, so that saved diagnoses without a row don't look as if they
  // had been removed.
  const told = () => answersOf(vm.categories, vm.hasNone, vm.questionnaire.data?.questionnaire)
  /** The answers as they were loaded, then each version that was sent. `overNewest` compares with these. */
  let before = [told()]
  /** `form.dirty` misses removed diagnoses, so the answers are compared. */
  const isChanged = () => before.some((one) => JSON.stringify(one) !== JSON.stringify(told()))
  askToLeave(() => isChanged() && !vm.isCompleted)
  // The check runs when the newer answers arrive, so changes made while they were loading are
  // kept. Replacing the data also sets off the watcher below.
  whenBackInFront(load, (newer) => { if (vm.questionnaire.data && !isChanged()) vm.questionnaire.data = newer })
  // `before` comes last: taken earlier, it would describe the former form, and the untouched new
  // one would count as changed.
  watch(() => vm.questionnaire.data, (data) => {
    if (!data) return
    vm.categories = categoriesOf(data.questionnaire)
    vm.hasNone = !!data.questionnaire.none_option.answer.current_value
    before = [told()]
  })
  return vm
}
export type FamilySurvey = ReturnType<typeof familySurvey>
