import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import { noteInAddress } from '@/core/noteInAddress'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { plainParams, router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { completeTask } from '@/shared/commonUtils/navigation/internalUrl'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { QuizDefinition } from './quiz'
import { resultOf } from './quizResults'
import { quizStash } from './quizStash'
import { quizzes } from './quizzes'
import { isContent, thanksFor } from './surveyOfApp'
import { useQuiz } from './useQuiz'

/** The survey on the app comes as a dialog, and may bring its questions along. */
type Inputs = ScreenInputs & { quizName?: string, quizData?: QuizDefinition, modalInstance?: ModalInstance }

const {
  ASSESSMENT_MIXPANEL_TEXT, CHALLENGE_COMPLETED_MIXPANEL_TEXT, CLIENT_SLUGS, NPS_RATING_QUESTION_ID,
  params: { challengeDetails, npsSurvey, satisfactionSurvey, socialDeterminantSurvey }, settings: { BAD_REQUEST, FORBIDDEN_CODE },
  SURVEY_FEEDBACK_PAGE,
} = OV_CONSTANTS
const OPINION = 'b93f6b2d-1954-43b8-9f51-f1d60a68ee1d'
const DISSATISFIED: unknown[] = ['disagree', 'strongly_disagree']
const TOLD_WHO_READS: (string | undefined)[] = [
  CLIENT_SLUGS.BROOKHALE_EMPLOYEE, CLIENT_SLUGS.BROOKHALE_EMPLOYEE_DEMO, CLIENT_SLUGS.BROOKHALE_GENERAL,
]

interface Refusal { teladoc_restricted?: boolean, data?: Refusal }
/** The telehealth partner turns some members away. */
function isRestricted({ response, status }: ApiError) {
  const reason = response?.data as Refusal | undefined
  return status === FORBIDDEN_CODE && !!(reason?.teladoc_restricted ?? reason?.data?.teladoc_restricted)
}

/** Every quiz of the older kind: questions, a result, the answers given before, and the way back. */
export function JourneyQuizCtrl(services: Services, { modalInstance, params, quizData, quizName }: Inputs) {
  const { $featureFlags, commonUtils, dynamicSettingsService, loginFactory, mixPanelService, profileService, quizService } = services
  const name = quizName ?? params.quiz as string
  const quiz = quizzes[name]
  const from = commonUtils.decodeParams(params.params)
  const newest = latest()
  // The NPS service asks only when it wants to.
  const isOffered = quiz && (!quiz.isForClients || Orvia.rootScope.isClient)
    && (name !== npsSurvey || !!modalInstance || !$featureFlags.fetchedFeatureFlags.useNPSService)

  const section = name === 'teladoc' ? 'teladoc' : 'healthSurvey'
  const canChange = !!modalInstance || mayChange(section)
  const isRefused = !canChange && (!!params.isEdit || !Orvia.rootScope.kinfoldSectionPermissions?.[section].read)

  const form = useQuiz(name, load, { isPaged: quiz?.isPaged, viaChallenge: from.back === challengeDetails })
  const vm = reactive({
    quiz: form,
    title: computed((): string => translate(form.received.data?.survey_name ?? quiz?.title ?? '')),
    screen: 'answers' as 'questions' | 'answers' | 'confirm' | 'help',
    canChange, isRefused,
    /** The description comes first. */
    isIntroduced: false,
    hasFooter: true,
    result: computed((): Markup =>
      resultOf(name, form.questions, form.answers, !!Object.keys(vm.employerProgram ?? {}).length)),
    employerProgram: undefined as { categoryId?: number, sectionId?: number, articleId?: number } | undefined,
    /** Somebody from support will write. */
    isHelpOnItsWay: false,
    apiError: undefined as string | Markup | undefined,
    failure: computed((): string | Markup => {
      const error = form.received.error as ApiError | undefined
      const reason = (error?.response?.data as { data?: unknown } | undefined)?.data
      return error?.status === BAD_REQUEST && typeof reason === 'string' ? reason : translateMarkup(
        'An error occurred while getting quiz. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
    }),
    start, next, previous, editQuiz, submitQuiz, goToState, follow, act, setUpCall, sendSupportEmail,
    helpNotRequired: () => { vm.screen = 'confirm' },
    thanks: computed(() => thanksFor(form.answers)),
    closeModal: () => modalInstance?.close(),
    goBack() {
      if (vm.screen === 'questions' && vm.isIntroduced) track(` - Clicked Clicked Back on Page ${form.step}`)
      goBack()
    },
    handleMixPanelEvent: track,
  })

  // Opening

  async function load(): Promise<QuizDefinition> {
    if (isRefused || !isOffered) return new Promise(() => {})
    return quizData ?? quiz.load().catch(turnedAway)
  }
  function turnedAway(error: ApiError): never {
    if (isRestricted(error)) void leadOn('teladoc_restricted')
    throw error
  }
  const isForChallenge = (): boolean => !!form.received.data?.is_challenge_eligible || from.back === challengeDetails

  /** Whom the member has just picked is the answer. */
  function newDoctor() {
    const id = String(params.newDoctorAdded)
    return Object.fromEntries(form.questions.filter(({ show_add_doctor }) => show_add_doctor).flatMap(({ answer, key }) =>
      answer.options?.filter((option) => String(option.id) === id).map((option) => [key, option.id]) ?? []))
  }
  watch(() => form.received.data, (definition) => {
    if (!definition) return
    const kept = modalInstance ? undefined : quizStash.take(name)
    const { completed, survey_description } = definition
    if (kept) Object.assign(form.answers, kept, newDoctor())
    const isConfirming = !!kept && params.pageState === SURVEY_FEEDBACK_PAGE
    if (!isConfirming) form.redirect()
    const isAsked = canChange && (!!kept || !!params.isEdit || isForChallenge() || !completed || !!modalInstance)
    vm.screen = isAsked ? 'questions' : 'answers'
    vm.isIntroduced = !survey_description || !isAsked || !!kept || !!modalInstance
    if (isConfirming && isAsked) confirm()
    else showPage()
  })
  watch(() => vm.screen === 'questions' && vm.isIntroduced, (isAsked) => {
    if (!isAsked || name !== socialDeterminantSurvey || !TOLD_WHO_READS.includes(Orvia.rootScope.clientSlug)) return
    commonUtils.openSimpleTextModal('', translate('Please note that your responses will not be shared with your clinical team.'), 'Got it')
  }, { once: true })
  watch(() => vm.title, (title) => { if (!modalInstance) Orvia.rootScope.pageTitle = title }, { immediate: true })
  dynamicSettingsService.memberDynamicSettings()
    .then(({ client_info }) => { vm.employerProgram = client_info?.eap_program_article }).catch(() => {})
  if (!isOffered) goBack({ location: 'replace' })

  // Questions

  function start() {
    track(' - Clicked Start Survey')
    vm.isIntroduced = true
  }
  /** The rating is given anew each time its page comes up. */
  function showPage() {
    if (modalInstance && form.pages[form.step - 1]?.[0]?.key === NPS_RATING_QUESTION_ID) delete form.answers[NPS_RATING_QUESTION_ID]
  }
  function turnTo(step: number) {
    form.goTo(step)
    showPage()
  }
  function previous() {
    track(`- Clicked Previous on Page ${form.step}`)
    turnTo(form.step - 1)
  }
  function next(): void | Promise<void> {
    const { pages, received, step } = form
    if (step < pages.length) {
      track(`- Clicked Next on Page ${step}`)
      return turnTo(step + 1)
    }
    track(' - Clicked Submit')
    const isConfirmed = isForChallenge() || !received.data?.completed || quiz?.isAlwaysConfirmed
    if (!isConfirmed || modalInstance) return submitQuiz()
    confirm()
    if (name === satisfactionSurvey && DISSATISFIED.includes(form.answers[OPINION])) vm.screen = 'help'
  }

  /** The result; nothing has been sent yet. A reload comes back to it. */
  function confirm() {
    vm.screen = 'confirm'
    quizStash.keep(name, form.answers)
    void noteInAddress({ pageState: SURVEY_FEEDBACK_PAGE })
  }
  function editQuiz() {
    track(' - Clicked Modify')
    vm.screen = 'questions'
    turnTo(modalInstance ? Math.max(1, form.step - 1) : 1)
    if (!modalInstance) void noteInAddress({ pageState: undefined })
  }

  // Sending

  async function send(): Promise<boolean> {
    vm.apiError = undefined
    Orvia.rootScope.hasCompletedChallenge = false
    try {
      await newest(quiz!.submit(form.body()))
      quizStash.forget()
      return true
    } catch (error) {
      if (!modalInstance) quizStash.keep(name, form.answers)
      if (isRestricted(error as ApiError)) void leadOn('teladoc_restricted')
      else if (!commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) {
        vm.apiError = translateMarkup(
          'An error occurred while submitting quiz. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
      }
      return false
    }
  }
  async function submitQuiz(): Promise<void> {
    if (vm.screen === 'confirm') track(' - Clicked Complete')
    if (!await send()) return
    if (!modalInstance) await finish()
    else if (isContent(form.answers)) modalInstance.close()
    else vm.screen = 'confirm'
  }
  async function finish(): Promise<void> {
    mixPanelService.trackEvent(ASSESSMENT_MIXPANEL_TEXT, { view: 'completed', name: vm.title })
    if (name === 'health-history') await profileService.refreshProfileCache().catch(() => {})
    const challengeId = Number(from.params?.challengeId)
    if (from.back !== challengeDetails || !challengeId || !Orvia.rootScope.hasCompletedChallenge) return goBack()

    mixPanelService.trackEvent(CHALLENGE_COMPLETED_MIXPANEL_TEXT, { name: params.challengeName, challengeId })
    // The challenge may be there as a new copy. Nobody is kept here because that question failed.
    const copies = await newest(quizService.getCurrentStageChallenge(challengeId)).catch(() => ({ latest_completed_msc_id: challengeId }))
    const { journeyId } = from.params!
    if (!copies.latest_completed_msc_id) return void commonUtils.goToState('journey_detail', { journeyId })
    void commonUtils.goBackToState(params.params, challengeDetails, {}, { challengeId: copies.latest_completed_msc_id })
  }

  // Who isn't satisfied is offered help

  async function setUpCall() {
    if (await send()) void commonUtils.goToState('support_schedule_call', { appointment_type: 'satisfaction_survey' })
  }
  async function sendSupportEmail() {
    vm.apiError = undefined
    try {
      await newest(quizService.sendSatisfactionSurveySupportEmail({ survey: name }))
      vm.isHelpOnItsWay = true
      vm.screen = 'confirm'
    } catch {
      vm.apiError = translate('Error in sending email.')
    }
  }

  // Leaving

  function goBack(options?: { location: 'replace' }) {
    void commonUtils.goBackToState(params.params, name === 'health-history' ? 'profile' : 'health_assessments', {}, {}, options)
  }
  /** Whoever adds something elsewhere comes back to the answers. */
  function goToState(state: string, target: RouteParams = {}) {
    const here = router.globals.current.name!
    quizStash.keep(name, form.answers)
    void commonUtils.goToState(state, target, here, plainParams(router.globals.params), { successState: here, finalSuccessState: here })
  }
  function follow(path: string) {
    if (!modalInstance) quizStash.keep(name, form.answers)
    completeTask(path, router.globals.current.name!)
  }
  /** What links in the quiz's texts may do. */
  function act(action: string) {
    const actions: Record<string, (() => void) | undefined> = {
      goToMedicalHelp: () => goToState('doctors_list'),
      goToScheduleCall: () => goToState('support_schedule_call', { appointment_type: 'social_determinant' }),
      knowledgeCenterArticle: () => goToState('knowledge_center_article', { ...vm.employerProgram }),
      goToHistorySurvey: () => goToState('medical_history_quiz'),
      ChatSupport() {
        modalInstance?.close()
        loginFactory.liveChat()
      },
    }
    if (Object.hasOwn(actions, action)) actions[action]!()
  }

  function track(event: string) {
    if (!modalInstance) mixPanelService.trackEvent(`Onboarding - ${vm.title}${event}`)
  }
  return vm
}
export type JourneyQuizCtrl = ReturnType<typeof JourneyQuizCtrl>
