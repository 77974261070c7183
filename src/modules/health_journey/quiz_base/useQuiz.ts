import { computed, reactive, ref, watch } from 'vue'
import { loading } from '@/core/loading/loading'
import { draftOf } from '@/core/storage/draft'
import { useForm } from '@/shared/forms/useForm'
import {
  createDependentFieldsMap, createTeladocDiseaseFieldsMap, getTeladocDiseaseFieldsCurrentValues, getTeladocDiseasesPayload,
} from '../quiz_forms'
import type { Choice, Id } from '../quiz_forms/records'
import { bodyOf, DISEASES, earlierAnswers, forgetUnasked, pagesOf, questionsOf } from './quiz'
import type { Answers, DiseaseRow, QuizDefinition } from './quiz'
import { problemsOf, withMoments } from './quizRules'

interface DiseasesOnRecord {
  diseases: {
    answer: {
      options: { other: { options: Choice[] } }
      dependent_field_options: Choice[]
      current_value?: { id: Id, value: Id }[]
    }
  }
}

interface Begun { answers: Answers, step: number, isConfirming: boolean }

/** The questions of a quiz with the member's answers, page by page. */
export function useQuiz(name: string, load: () => Promise<QuizDefinition>, { isPaged = false, viaChallenge = false } = {}) {
  const draft = draftOf<Begun>(`quizFormData-${name}`)
  const form = useForm()
  const answers = ref<Answers>({})
  const diseaseLists = ref<{ options: Choice[], ages: Choice[] }>()
  const diseases = computed(() => diseaseLists.value && { ...diseaseLists.value, rows: answers.value[DISEASES] as DiseaseRow[] })
  /** The last one asked for, from 1. An answer can take the last page away. */
  const chosenStep = ref(1)
  const received = loading(async () => {
    const definition = await load()
    const own = questionsOf(definition)
    const begun = draft.get()
    answers.value = begun?.answers ?? earlierAnswers(own, viaChallenge ? definition.pre_fill_via_challenge : definition.pre_fill_answers)
    chosenStep.value = begun?.step ?? 1
    askForDiseases(definition)
    forgetUnasked(own, answers.value)
    return definition
  })
  const questions = computed(() => received.data ? questionsOf(received.data) : [])
  const pages = computed(() => pagesOf(questions.value, answers.value, isPaged))
  const step = computed(() => Math.min(chosenStep.value, pages.value.length))

  watch(answers, (given) => forgetUnasked(questions.value, given), { deep: true })

  /** The telehealth partner asks for the member's diseases, each with the age at diagnosis. */
  function askForDiseases({ quiz_data }: QuizDefinition) {
    const onRecord = quiz_data[DISEASES]?.answer.current_value as DiseasesOnRecord | undefined
    if (!onRecord) return
    const { current_value = [], dependent_field_options: ages, options: { other: { options } } } = onRecord.diseases.answer
    createDependentFieldsMap(ages)
    createTeladocDiseaseFieldsMap(options)
    answers.value[DISEASES] ??= getTeladocDiseaseFieldsCurrentValues(current_value)
    diseaseLists.value = { options, ages }
  }
  function goTo(next: number) {
    chosenStep.value = next
    form.reset()
  }

  return reactive({
    name, draft, form, received, answers, questions, pages, step, goTo, diseases,
    problems: computed(() => problemsOf(name, questions.value, answers.value)),
    /** Some answers send the member back to their question. */
    redirect() {
      for (const { answer, question_id } of received.data?.redirect_question_list ?? []) {
        const given = answers.value[question_id]
        const isMet = Array.isArray(given) ? answer.some((one) => given.map(String).includes(String(one))) : answer.includes(given as Id)
        if (!given || !isMet) continue
        chosenStep.value = 1 + pages.value.findIndex((page) => page.some(({ key }) => key === String(question_id)))
        delete answers.value[question_id]
        return
      }
    },
    body: () => withMoments(name, {
      ...bodyOf(received.data!, questions.value, answers.value),
      ...diseases.value && { [DISEASES]: getTeladocDiseasesPayload(diseases.value.rows) },
    }, answers.value),
  })
}
export type QuizForm = ReturnType<typeof useQuiz>
