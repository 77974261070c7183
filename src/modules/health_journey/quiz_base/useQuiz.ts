import { computed, nextTick, reactive, ref, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { loading } from '@/core/loading/loading'
import type { Sending } from '@/core/sending/sending'
import { draftOf } from '@/core/storage/draft'
import { clock } from '@/core/timers'
import { whenBackInFront } from '@/core/whenBackInFront'
import { renewAnswers } from '@/shared/questionnaire/renewAnswers'
import type { OnRecord } from '@/shared/questionnaire/renewAnswers'
import { useSteps } from '@/shared/questionnaire/useSteps'
import type { Place } from '@/shared/questionnaire/useSteps'
import { withoutNulls } from '@/shared/questionnaire/withoutNulls'
import {
  createDependentFieldsMap, createTeladocDiseaseFieldsMap, getTeladocDiseaseFieldsCurrentValues, getTeladocDiseasesPayload,
} from '../quiz_forms'
import type { Choice, Id } from '../quiz_forms/records'
import {
  answersOnRecord, bodyOf, DISEASES, earlierAnswers, fittingAnswers, forgetUnasked, isMissing, pagesOf, questionsOf,
} from './quiz'
import type { Answers, DiseaseRow, QuizDefinition, QuizKind } from './quiz'
import { problemsOf, withMoments } from './quizRules'

/** Kinds of answers that change with each key, or each move of a slider. */
const UNSETTLED: QuizKind[] = ['integer', 'decimal', 'text', 'slider-widget']

interface DiseasesOnRecord {
  diseases?: {
    answer?: {
      options?: { other?: { options?: Choice[] } }
      dependent_field_options?: Choice[]
      current_value?: { id: Id, value: Id }[]
    }
  }
}

const diseasesOf = ({ quiz_data }: QuizDefinition) =>
  (quiz_data[DISEASES] as { answer?: { current_value?: DiseasesOnRecord } } | undefined)?.answer?.current_value?.diseases?.answer

interface Ways {
  isPaged?: boolean
  dialog?: object
  viaChallenge?: boolean
  /** Opens a draft at its first page. */
  isAnew?: boolean
}

/** The questions of a quiz with the member's answers, page by page. */
export function useQuiz(name: string, load: () => Promise<QuizDefinition>, sending: Sending, { dialog, isAnew, isPaged, viaChallenge }: Ways) {
  const draft = draftOf<Place & { answers: Answers, isLeft?: boolean }>(`quizFormData-${name}`)
  const answers = ref<Answers>({})
  const diseaseLists = ref<{ options: Choice[], ages: Choice[] }>()
  const diseases = computed(() => diseaseLists.value && { ...diseaseLists.value, rows: answers.value[DISEASES] as DiseaseRow[] })
  const ask = async () => withoutNulls(await load())
  const prefilled = (definition: QuizDefinition) =>
    earlierAnswers(questionsOf(definition), viaChallenge ? definition.pre_fill_via_challenge : definition.pre_fill_answers)
  function startFrom(definition: QuizDefinition) {
    const onRecord: [OnRecord, diseases: unknown] = [answersOnRecord(questionsOf(definition)), diseasesOf(definition)?.current_value]
    const byQuestion = ([told, diseases]: typeof onRecord): OnRecord => [...told, [DISEASES, diseases]]
    // `askForDiseases` fills in diseases that have changed.
    const newest = { ...prefilled(definition), [DISEASES]: undefined }
    // Whoever only left to add a record goes on with the answers that they gave.
    const isOther = draft.startFrom(onRecord, (begun, before) =>
      begun.isLeft ? begun : renewAnswers(begun, before && byQuestion(before), byQuestion(onRecord), newest))
    const begun = draft.get()
    if (begun) draft.set({ ...begun, isLeft: false, ...isAnew && { step: 1, screen: 'questions' } })
    return isOther
  }
  const received = loading(async () => {
    const definition = await ask()
    startFrom(definition)
    return open(definition)
  })
  draft.whenTaken(() => received.load())
  const questions = computed(() => received.data ? questionsOf(received.data) : [])
  const pages = computed(() => pagesOf(questions.value, answers.value, isPaged))
  const now = clock()
  const steps = useSteps({ sending, dialog, count: () => pages.value.length })

  // Dialogs keep no draft, so they ask before typed texts are lost. Their form only
  // knows the current page, so compare all texts. Ratings are quickly given again.
  const words = (all = questions.value) =>
    JSON.stringify(all.filter(({ answer }) => answer.type === 'text').map(({ key }) => answers.value[key] || null))
  let wordsBefore: string | undefined
  if (dialog) askToLeave(() => steps.screen.value !== 'answers' && !!wordsBefore && words() !== wordsBefore, dialog)

  // Changes from another device show when this tab is in front again, unless a draft was begun here.
  if (!dialog) whenBackInFront(ask, (definition) => {
    if (!draft.get() && !sending.isSending && startFrom(definition)) received.data = open(definition)
  })

  function open(definition: QuizDefinition) {
    const own = questionsOf(definition)
    const begun = draft.get()
    answers.value = begun ? fittingAnswers(own, begun.answers) : prefilled(definition)
    steps.step.value = begun?.step ?? 1
    askForDiseases(definition)
    forgetUnasked(own, answers.value)
    wordsBefore ??= words(own)
    return definition
  }

  const forget = () => forgetUnasked(questions.value, answers.value)
  // On its way from 20 to 25 a number is 2 for a moment. So answers that depend on it are only forgotten once its field is left.
  watch(() => questions.value.map(({ answer, key }) => UNSETTLED.includes(answer.type) || answers.value[key]), forget, { deep: true })

  /** The telehealth partner asks for the member's diseases, each with the age at diagnosis. */
  function askForDiseases(definition: QuizDefinition) {
    const onRecord = diseasesOf(definition)
    if (!onRecord) return
    const { current_value = [], dependent_field_options: ages = [] } = onRecord
    const options = onRecord.options?.other?.options ?? []
    createDependentFieldsMap(ages)
    createTeladocDiseaseFieldsMap(options)
    answers.value[DISEASES] ??= getTeladocDiseaseFieldsCurrentValues(current_value)
    diseaseLists.value = { options, ages }
  }

  /** The question that has to be answered again. */
  let again: Id | undefined
  const showAgain = () => void nextTick(() => document.getElementById(`quiz-${again}`)?.scrollIntoView())

  return reactive({
    name, isPaged, draft, ...steps, received, answers, questions, pages, diseases, forget,
    problems: computed(() => {
      // Wake-up times in the future become valid as time passes, so check again whenever `now` changes.
      void now.value
      return problemsOf(name, questions.value, answers.value)
    }),
    /** The first page on which an answer is missing, counted from 1; 0 if there is none. */
    missing: computed(() => pages.value.findIndex((page) => page.some((question) => isMissing(question, answers.value))) + 1),
    /** Opens the first question whose earlier answer has to be given again. */
    redirect() {
      for (const { answer = [], question_id } of received.data?.redirect_question_list ?? []) {
        const given = answers.value[question_id]
        const isMet = Array.isArray(given) ? answer.some((one) => given.map(String).includes(String(one))) : answer.includes(given as Id)
        const place = pages.value.findIndex((page) => page.some(({ key }) => key === String(question_id)))
        if (!given || !isMet || place < 0) continue
        steps.step.value = place + 1
        delete answers.value[question_id]
        again = question_id
        showAgain()
        return
      }
    },
    showAgain,
    body: () => withMoments(name, {
      ...bodyOf(received.data!, questions.value, answers.value),
      ...diseases.value && { [DISEASES]: getTeladocDiseasesPayload(diseases.value.rows) },
    }, answers.value),
  })
}
export type QuizForm = ReturnType<typeof useQuiz>
