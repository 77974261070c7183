import { computed, reactive, ref, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage, openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { sending } from '@/core/sending/sending'
import { draftOf } from '@/core/storage/draft'
import { translate } from '@/core/texts/texts'
import { decodeParams } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'
import { connectSource } from '../commonUtils/dialogs/connections/connectSource'
import { bodyOf, earlierAnswers, fittingAnswers, forgetUnasked, isMissing, pagesOf } from './questions'
import type { Answers } from './questions'
import type {
  QuestionnaireAnswersBody, QuestionnaireDetail, QuestionnaireQuestion, QuestionnaireReply, QuestionnaireResource,
} from './records'
import { renewAnswers } from './renewAnswers'
import type { OnRecord } from './renewAnswers'
import { useSteps } from './useSteps'
import type { Place } from './useSteps'
import { withoutNulls } from './withoutNulls'

/*
  A questionnaire of the platform, page by page. Each screen and dialog puts it into its own frame:

    controller   const vm = reactive({ questionnaire: useQuestionnaire({ identity, detail, submit, sent }) })
    template     <ov-form :form="vm.questionnaire.form" @submit="vm.questionnaire.next()">
                   <question-page :of="vm.questionnaire" />
                   <button type="submit" class="orvia-btns__primary">{{ $t('Submit') }}</button>
                 </ov-form>
*/
export interface QuestionnaireOptions<Sent> {
  /** Key under which unsent answers are kept. */
  identity: string
  /** Shows the answers that the member has sent, instead of asking anew. */
  isBack?: boolean
  detail(): Promise<QuestionnaireReply>
  submit(id: number, answers: QuestionnaireAnswersBody, token: string): Promise<Sent>
  sent(answer: Sent): unknown
  /** Whether the platform saved the answers; by default it did. */
  isSaved?: (answer: Sent) => boolean
  /** After a lost connection: looks whether the answers have arrived. */
  found?: () => Promise<Sent | undefined>
  /**
   * For members who come back while their answers are still being sent:
   * runs once these have arrived. By default the questions start anew.
   */
  taken?: () => unknown
  /** Error text for an invalid time. */
  timeHint?: string
  dialog?: ModalInstance
}

const { QUESTIONNAIRE_ARCHIVED_RESPONSE_STATUS, ROUTE_STATES, settings } = OV_CONSTANTS

interface Reason { detail?: string }

/** Says that the questionnaire was archived while it was open. */
export const tellOfArchive = (error: ApiError) => {
  Orvia.services.commonUtils.openErrorModal(false, false, false, reasonOf(error), true)
}
function reasonOf({ response }: ApiError) {
  const body = response.data as Reason & { data?: Reason } | undefined
  return (body?.data ?? body)?.detail
}

interface Begun extends Place { id: number, answers: Answers, shown?: number[] }

export function useQuestionnaire<Sent>(
  { identity, isBack, detail, submit, sent, isSaved = () => true, found, taken, timeHint, dialog }: QuestionnaireOptions<Sent>,
) {
  const { appStorage, dynamicSettingsService } = Orvia.services
  const draft = draftOf<Begun>(`questionnaire_form_data-${identity}`)
  const here = whileHere()
  let id = 0
  let token = ''

  const answers = ref<Answers>({})
  const answering = sending(() => translate('Oops. Something went wrong.'), {
    outcomes: { [QUESTIONNAIRE_ARCHIVED_RESPONSE_STATUS]: tellOfArchive },
  })
  const received = loading(receive)
  const pages = computed(() => received.data ? pagesOf(received.data, answers.value) : [])
  const first = (detail?: QuestionnaireDetail) => detail?.user_instructions ? 0 : 1
  const { screen, step, ...steps } = useSteps({
    sending: answering, dialog, count: () => pages.value.length, first: () => first(received.data),
  })
  const isSent = () => screen.value === 'answers'
  /** Ids of the questions that have been on the screen. */
  const shown = ref<number[]>([])
  watch(() => pages.value[step.value - 1], (page) => {
    shown.value = [...new Set([...shown.value, ...page?.questions.map((question) => question.id) ?? []])]
  })
  const begun = (): Begun => ({ id, answers: answers.value, shown: shown.value, step: step.value, screen: screen.value })

  // Closing a dialog drops its answers, so it asks first. The form only knows the current page, so compare all answers.
  const told = (given = answers.value) => JSON.stringify(Object.entries(given).filter(([, answer]) => answer.length))
  let toldBefore: string | undefined
  if (dialog) askToLeave(() => !isSent() && !!received.data && told() !== toldBefore, dialog)

  watch(answers, (given) => { if (received.data) forgetUnasked(received.data, given) }, { deep: true })
  if (!dialog) watch(() => received.data, (data) => { if (data && !isSent()) draft.keep(begun, () => answers.value) })

  if (!dialog) draft.whenTaken(taken ?? (() => {
    answers.value = {}
    step.value = 0
    return received.load()
  }))

  async function receive(): Promise<QuestionnaireDetail> {
    // The settings define the kinds of question, so wait for them, too.
    const [{ data: reply, headers }] = await here(Promise.all([detail(), dynamicSettingsService.anonymousDynamicSettings()]))
      .catch(turnedAway)
    const data = withoutNulls(reply)
    // A questionnaire that only shows a result has no questions.
    data.questions ??= []
    id = data.id
    token = headers.get('RESPONSE_TOKEN') ?? ''
    if (draft.get()?.screen === 'answers' && !isBack) draft.forget()
    const hasBegunHere = !!draft.get() && Object.keys(answers.value).length > 0
    const onRecord = earlierAnswers(data)
    // Sent answers change those on record, too, so a draft of them stays as it is.
    if (draft.get()?.screen !== 'answers') {
      const values: OnRecord = data.questions.map(({ current_value, id, resource }) => [id, !resource && current_value])
      draft.startFrom(values, (begun, before) => begun.id === data.id ? renewAnswers(begun, before, values, onRecord) : undefined)
    }
    const kept = draft.get()
    const before = kept?.id === data.id ? kept : { answers: { ...onRecord }, shown: [], step: first(data), screen: 'questions' as const }
    // When the questions are read again, answers given meanwhile stay.
    answers.value = fittingAnswers(data, { ...before.answers, ...answers.value })
    shown.value = [...before.shown ?? [], ...shown.value]
    forgetUnasked(data, answers.value)
    forgetUnasked(data, onRecord)
    toldBefore ??= told(onRecord)
    // A dialog's answers are kept only while the member visits another page, so drop the stored copy now.
    if (dialog) draft.forget()
    step.value ||= before.step
    screen.value = before.screen
    if (hasBegunHere) keep()
    return data
  }

  /** After a 403, leads to the member's journey or the dashboard. */
  function turnedAway(error: ApiError): never {
    if (error.status === settings.FORBIDDEN_CODE) {
      dialog?.dismiss()
      const journeyId = appStorage.get<number>('my_health_journey_id')
      void (journeyId ? leadOn('journey_detail', { journeyId }) : leadOn('dashboard'))
    }
    throw error
  }

  const submission = () => [received.data!.id, bodyOf(received.data!, answers.value), token] as const
  function next() {
    if (step.value < pages.value.length) return steps.turnTo(step.value + 1)
    // An answer may have brought up a question on an earlier page. Even an optional one is shown once before the answers go out.
    const isLeftOut = (question: QuestionnaireQuestion) => isMissing(question, answers.value) || !shown.value.includes(question.id)
    const missing = pages.value.findIndex(({ questions }) => questions.some(isLeftOut)) + 1
    if (missing && missing < step.value) return steps.turnToMissing(missing, pages.value[missing - 1]!.questions.findIndex(isLeftOut))
    const given = submission()
    const arrived = (answer: Sent) => {
      draft.forget()
      screen.value = 'answers'
      return answer
    }
    return answering.send(() => submit(...given).then(arrived), sent, {
      success: (answer) => isSaved(answer) ? translate('Your answers have been saved.') : undefined,
      failure: (error) => (error.status === QUESTIONNAIRE_ARCHIVED_RESPONSE_STATUS && reasonOf(error))
        || translate('Your answers could not be saved. Please send them again.'),
      entry: () => submission()[1], found: found && (() => found().then((answer) => answer === undefined ? undefined : arrived(answer))),
    })
  }

  /** Keeps the answers and the page, even if no answer has changed. */
  function keep() { draft.set(begun()) }
  function follow(path: string) {
    keep()
    // The answers are kept, so the dialog closes without asking.
    dialog?.dismiss()
    openPath(path)
  }
  function addResource({ redirect_params, redirect_state }: QuestionnaireResource) {
    const states = Orvia.rootScope.QUESTIONNAIRE_CONSTANTS?.resource_states_map ?? {}
    const state = states[redirect_state!] ?? redirect_state!
    if (state === ROUTE_STATES.SOURCES) return answering.send(connectSource, received.load)
    keep()
    dialog?.close()
    void openPage(state, decodeParams(redirect_params), { waits: true })
  }

  return reactive({
    ...steps, screen, step, received, answers, pages, answering, next, submission, keep, forget: draft.forget, follow, addResource, timeHint,
    /** On a page, questions for a time always need an answer; in a dialog, optional ones don't. */
    needsTimes: !dialog,
  })
}
export type Questionnaire = ReturnType<typeof useQuestionnaire>
