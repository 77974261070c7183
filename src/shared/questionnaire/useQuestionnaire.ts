import { computed, reactive, ref, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { plainParams, router } from '@/core/router'
import type {
  QuestionnaireAnswersBody, QuestionnaireDetail, QuestionnaireReply, QuestionnaireResource,
} from '@/modules/health_journey/questionnaireService'
import { connectSource } from '../commonUtils/dialogs/connections/connectSource'
import { decodeParams } from '../commonUtils/navigation/backParams'
import { completeTask } from '../commonUtils/navigation/internalUrl'
import { useForm } from '../forms/useForm'
import type { ModalInstance } from '../modal/modalService'
import { bodyOf, earlierAnswers, forgetUnasked, pagesOf } from './questions'
import type { Answers } from './questions'

/*
  A questionnaire of the platform, page by page. Each screen and dialog puts it into its own frame:

    controller   const vm = reactive({ questionnaire: useQuestionnaire({ identity, detail, submit }) })
    template     <ov-form :form="vm.questionnaire.form" @submit="vm.questionnaire.next()">
                   <question-page :of="vm.questionnaire" />
                   <button type="submit" class="orvia-btns__primary">{{ $t('Submit') }}</button>
                 </ov-form>
*/
export interface QuestionnaireOptions {
  /** Under it the answers wait while the member adds something elsewhere. */
  identity: string
  detail(): Promise<QuestionnaireReply>
  /** Sends the answers, and leads on. */
  submit(id: number, answers: QuestionnaireAnswersBody, token: string): Promise<unknown>
  /** Where it stands, unless that is a page. */
  dialog?: ModalInstance
}

const { QUESTIONNAIRE_ARCHIVED_RESPONSE_STATUS, ROUTE_STATES, settings } = OV_CONSTANTS
const INSTRUCTIONS = 'instructions'

export function useQuestionnaire({ identity, detail, submit, dialog }: QuestionnaireOptions) {
  const { appStorage, commonUtils, dynamicSettingsService } = Orvia.services
  const savedUnder = `questionnaire_form_data-${identity}`
  let token = ''

  const form = useForm()
  const answers = ref<Answers>({})
  /** The last one asked for, from 1. 0 are the instructions. */
  const chosenStep = ref(0)
  const hasFailed = ref(false)
  const received = loading(receive)
  const pages = computed(() => received.data ? pagesOf(received.data, answers.value) : [])
  // An answer can take the last page away.
  const step = computed(() => Math.min(chosenStep.value, pages.value.length))

  watch(answers, (given) => { if (received.data) forgetUnasked(received.data, given) }, { deep: true })

  async function receive(): Promise<QuestionnaireDetail> {
    // The settings know the kinds of question.
    const [{ data, headers }] = await Promise.all([detail(), dynamicSettingsService.anonymousDynamicSettings()])
      .catch(turnedAway)
    token = headers.get('RESPONSE_TOKEN') ?? ''
    const saved = appStorage.get<Record<number, Answers>>(savedUnder)?.[data.id]
    // What the member has answered meanwhile stays when it is read once more.
    answers.value = { ...saved ?? earlierAnswers(data), ...answers.value }
    forgetUnasked(data, answers.value)
    chosenStep.value ||= firstStep(data, !!saved)
    return data
  }

  /** Who may not answer it is led to where it belongs. */
  function turnedAway(error: ApiError): never {
    if (error.status === settings.FORBIDDEN_CODE) {
      dialog?.dismiss()
      const journeyId = appStorage.get<number>('my_health_journey_id')
      void (journeyId ? leadOn('journey_detail', { journeyId }) : leadOn('dashboard'))
    }
    throw error
  }

  /** Back to the page that was left, as long as the answers before it are there. */
  function firstStep({ user_instructions }: QuestionnaireDetail, isKept: boolean) {
    const left = isKept && !dialog ? router.globals.params.currentSection as string | undefined : undefined
    return left === INSTRUCTIONS ? 0 : Number(left) || (user_instructions ? 0 : 1)
  }
  function goTo(next: number) {
    chosenStep.value = next
    hasFailed.value = false
    form.reset()
  }

  const submission = () => [received.data!.id, bodyOf(received.data!, answers.value), token] as const
  async function next() {
    if (step.value < pages.value.length) return goTo(step.value + 1)
    hasFailed.value = false
    try {
      await submit(...submission())
      forget()
    } catch (error) {
      tell(error as ApiError)
    }
  }
  function tell({ response, status }: ApiError) {
    if (status === QUESTIONNAIRE_ARCHIVED_RESPONSE_STATUS) {
      const { detail: reason } = (response.data as { data?: { detail?: string } }).data ?? {}
      commonUtils.openErrorModal(false, false, false, reason, true)
    } else hasFailed.value = !commonUtils.getExpectedExceptionStatusCodes().includes(status)
  }

  // Leaving for a while

  const forget = () => appStorage.remove(savedUnder)
  /** Whoever comes back finds the answers and the page. */
  async function keep(currentSection = step.value ? String(step.value) : INSTRUCTIONS) {
    appStorage.set(savedUnder, { [received.data!.id]: { ...answers.value } })
    if (!dialog) await noteInAddress({ currentSection })
  }
  async function follow(path: string) {
    await keep()
    completeTask(path, router.globals.current.name!)
  }
  async function addResource({ redirect_params, redirect_state }: QuestionnaireResource) {
    const states = Orvia.rootScope.QUESTIONNAIRE_CONSTANTS?.resource_states_map ?? {}
    const state = states[redirect_state!] ?? redirect_state!
    await keep()
    if (state === ROUTE_STATES.SOURCES) {
      return connectSource().then(received.load, () => { hasFailed.value = true })
    }
    dialog?.close()
    const here = router.globals.current.name!
    void commonUtils.goToState(state, decodeParams(redirect_params), here, plainParams(router.globals.params), {
      successState: here, finalSuccessState: here,
    })
  }

  return reactive({
    form, received, answers, step, pages, hasFailed, next, previous: () => goTo(step.value - 1),
    submission, keep, forget, follow, addResource,
  })
}
export type Questionnaire = ReturnType<typeof useQuestionnaire>
