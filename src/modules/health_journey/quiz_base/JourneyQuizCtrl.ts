import { computed, reactive, watch } from 'vue'
import { backBySteps, isBackAtStep } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { pageOpens } from '@/core/guard/pathOpens'
import { isSameId } from '@/core/isSameId'
import { leadOn } from '@/core/leadOn'
import type { ModalInstance } from '@/core/modal/modalService'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, leaveFor, openPage, openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { rememberPlace } from '@/core/rememberPlace'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { after } from '@/core/timers'
import { titlePage } from '@/core/titlePage'
import { encodeWayBack, readWayBack } from '@/core/wayBack'
import type { BackParams } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'
import type { LatestStageChallenge } from '../quizService'
import type { QuizDefinition } from './quiz'
import { resultOf } from './quizResults'
import { quizzes } from './quizzes'
import { isContent, thanksFor } from './surveyOfApp'
import { useQuiz } from './useQuiz'

/** The NPS survey opens as a dialog, and may bring its questions along as `quizData`. */
type Inputs = ScreenInputs & { quizName?: string, quizData?: QuizDefinition, modalInstance?: ModalInstance }

const {
  ASSESSMENT_MIXPANEL_TEXT, CHALLENGE_COMPLETED_MIXPANEL_TEXT, CLIENT_SLUGS, NPS_RATING_QUESTION_ID,
  params: { challengeDetails, covid19checkersurvey, npsSurvey, satisfactionSurvey, socialDeterminantSurvey },
  settings: { FORBIDDEN_CODE },
} = OV_CONSTANTS
const OPINION = 'b93f6b2d-1954-43b8-9f51-f1d60a68ee1d'
/** How long the thanks show, if they close by themselves. */
const TIME_TO_READ = 3_000
const DISSATISFIED: unknown[] = ['disagree', 'strongly_disagree']
const TOLD_WHO_READS: (string | undefined)[] = [
  CLIENT_SLUGS.BROOKHALE_EMPLOYEE, CLIENT_SLUGS.BROOKHALE_EMPLOYEE_DEMO, CLIENT_SLUGS.BROOKHALE_GENERAL,
]

interface Refusal { teladoc_restricted?: boolean, data?: Refusal }
/** Whether the telehealth partner doesn't accept this member. If so, opens the page that says so. */
function turnsAway({ response, status }: ApiError) {
  const reason = response?.data as Refusal | undefined
  const isRestricted = status === FORBIDDEN_CODE && !!(reason?.teladoc_restricted ?? reason?.data?.teladoc_restricted)
  if (isRestricted) void leadOn('teladoc_restricted')
  return isRestricted
}
const notSent = () => translateMarkup(
  'An error occurred while submitting quiz. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')

/** Every quiz of the older kind: questions, a result, the answers given before, and the way back. */
export function JourneyQuizCtrl(services: Services, { modalInstance, params, quizData, quizName }: Inputs) {
  const { $featureFlags, commonUtils, dynamicSettingsService, loginFactory, mixPanelService, profileService, quizService } = services
  const here = whileHere()
  const name = quizName ?? params.quiz as string
  const quiz = quizzes[name]
  const from: BackParams = modalInstance ? {} : readWayBack()
  /** Whether a challenge led here. Links from the platform may use the older name of the challenge page. */
  const viaChallenge = [challengeDetails, 'journey_challenge_detail'].includes(from.back!)
  // Where the NPS service is used, its survey only opens as a dialog.
  const isOffered = quiz && (!quiz.isForClients || Orvia.rootScope.isClient)
    && (name !== npsSurvey || !!modalInstance || !$featureFlags.fetchedFeatureFlags.useNPSService)

  const section = name === 'teladoc' ? 'teladoc' : 'healthSurvey'
  const canChange = !!modalInstance || mayChange(section)
  const isRefused = !canChange && (!!params.isEdit || !Orvia.rootScope.kinfoldSectionPermissions?.[section].read)

  // Sending twice does no harm: new answers replace the last ones.
  const answering = sending(notSent, { mayRepeat: true, outcomes: { [FORBIDDEN_CODE]: (error) => turnsAway(error) ? undefined : notSent() } })
  /** The COVID-19 checker starts over each time, as symptoms may be worse, unless "Back" leads to it from one of its links. */
  const isAnew = name === covid19checkersurvey && !rememberPlace(name, () => true) && !isBackAtStep()
  const form = useQuiz(name, load, answering, { isAnew, isPaged: quiz?.isPaged, dialog: modalInstance, viaChallenge })
  const vm = reactive({
    quiz: form, answering,
    title: computed((): string => translate(isRefused ? 'Not Authorized' : form.received.data?.survey_name || (quiz?.title ?? ''))),
    canChange, isRefused, isDialog: !!modalInstance,
    /** False while the description shows, which dialogs don't have. */
    isIntroduced: !!modalInstance,
    startText: name === covid19checkersurvey ? 'Agree' : 'Start Survey',
    hasFooter: true,
    result: computed((): Markup =>
      resultOf(name, form.questions, form.answers, !!Object.keys(vm.employerProgram ?? {}).length && pageOpens('knowledge_center_article'))),
    employerProgram: undefined as { categoryId?: number, sectionId?: number, articleId?: number } | undefined,
    /** Support was asked to write to the member. */
    isHelpOnItsWay: false,
    asking: sending(() => translate('Error in sending email.')),
    failure: computed((): string | Markup => Object.values(refusalsOf(form.received.error))[0] ?? translateMarkup(
      'An error occurred while getting quiz. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')),
    start, trackPress, next, previous, editQuiz, modify, submitQuiz, goToState, follow, act, setUpCall, sendSupportEmail,
    helpNotRequired: () => form.turnTo(form.step, 'confirm'),
    thanks: computed(() => thanksFor(form.answers)),
    closeModal: () => modalInstance?.close(),
    goBack() {
      if (form.screen === 'questions' && vm.isIntroduced) trackWay(` - Clicked Clicked Back on Page ${form.step}`)
      goBack()
    },
    handleMixPanelEvent: track,
  })

  // Opening

  async function load(): Promise<QuizDefinition> {
    if (isRefused || !isOffered) return new Promise(() => {})
    return quizData ?? here(quiz.load()).catch((error: ApiError) => {
      turnsAway(error)
      throw error
    })
  }
  const isForChallenge = (): boolean => !!form.received.data?.is_challenge_eligible || viaChallenge

  /** Selects the doctor just picked, once: the member may choose another one later. */
  function takeDoctor() {
    const { doctorData, ...wayBack } = from
    if (!doctorData) return
    delete from.doctorData
    for (const { answer, key, show_add_doctor } of form.questions) {
      const option = show_add_doctor && answer.options?.find(({ id }) => isSameId(id, doctorData.physician.id))
      if (option) form.answers[key] = option.id
    }
    form.draft.set(begun())
    void noteInAddress({ params: wayBack.back && encodeWayBack(wayBack) })
  }
  const begun = () => ({ answers: form.answers, step: form.step, screen: form.screen })
  watch(() => form.received.data, (definition) => {
    if (!definition) return
    if (modalInstance) return form.redirect()
    const before = form.draft.get()
    if (!before || before.screen === 'questions') form.redirect()
    const isAsked = canChange && (!!before || !!params.isEdit || isForChallenge() || !definition.completed)
    form.screen = isAsked ? before?.screen ?? 'questions' : 'answers'
    vm.isIntroduced = !definition.survey_description || !isAsked || (!!before && !isAnew)
    form.draft.keep(begun, () => form.answers)
    takeDoctor()
  })
  // Watched, as `clientSlug` arrives last after a reload.
  watch(() => name === socialDeterminantSurvey && form.screen === 'questions' && vm.isIntroduced && TOLD_WHO_READS.includes(Orvia.rootScope.clientSlug), () => {
    commonUtils.openSimpleTextModal('', translate('Please note that your responses will not be shared with your clinical team.'), translate('Got it'))
  }, { once: true })
  if (!modalInstance) titlePage(() => vm.title)
  dynamicSettingsService.memberDynamicSettings()
    .then(({ client_info }) => { vm.employerProgram = client_info?.eap_program_article }).catch(() => {})
  if (!isOffered) goBack(true)

  // Questions

  function start() {
    track(` - Clicked ${vm.startText}`)
    vm.isIntroduced = true
    form.turnTo(form.step)
    form.showAgain()
  }
  if (modalInstance) {
    // The NPS rating is empty each time its page opens.
    watch(() => form.received.data && form.pages[form.step - 1]?.[0]?.key, (first) => {
      if (first === NPS_RATING_QUESTION_ID) delete form.answers[first]
    })
    // On the thanks page "Back" closes the dialog, as the answers have been sent.
    backBySteps(() => form.screen !== 'answers', () => modalInstance.close(), modalInstance)
  }
  function previous() {
    trackWay(`- Clicked Previous on Page ${form.step}`)
    form.previous()
  }
  /** Tracks every press of the main button, even if the page is incomplete. */
  function trackPress() {
    if (form.step < form.pages.length) trackWay(`- Clicked Next on Page ${form.step}`)
    else track(' - Clicked Submit')
  }
  function next(): void | Promise<void> {
    form.forget()
    const { missing, pages, received, step } = form
    if (step < pages.length) return form.turnTo(step + 1)
    if (missing && missing < step) return form.turnToMissing(missing)
    const isConfirmed = isForChallenge() || !received.data?.completed || quiz?.isAlwaysConfirmed
    if (!isConfirmed || modalInstance) return submitQuiz()
    vm.asking.failure = undefined
    form.turnTo(step, name === satisfactionSurvey && DISSATISFIED.includes(form.answers[OPINION]) ? 'help' : 'confirm')
    // Stores the draft even if no answer has changed, so that a reload leads back here.
    form.draft.set(begun())
  }
  function editQuiz() {
    if (vm.answering.isSending) return
    form.turnTo(modalInstance ? Math.max(1, form.step - 1) : 1)
  }
  function modify() {
    trackWay(' - Clicked Modify')
    editQuiz()
  }

  // Sending

  /** The challenge that the quiz was opened for. */
  const ownChallenge = viaChallenge ? Number(from.params?.challengeId) : 0

  function send(next: (copies?: LatestStageChallenge) => unknown) {
    const answers = form.body()
    Orvia.rootScope.hasCompletedChallenge = false
    return vm.answering.send(async () => {
      await quiz!.submit(answers)
      if (modalInstance) return
      form.draft.forget()
      const isChallengeDone = !!ownChallenge && Orvia.rootScope.hasCompletedChallenge
      if (isChallengeDone) mixPanelService.trackEvent(CHALLENGE_COMPLETED_MIXPANEL_TEXT, { name: params.challengeName, challengeId: ownChallenge })
      mixPanelService.trackEvent(ASSESSMENT_MIXPANEL_TEXT, { view: 'completed', name: vm.title })
      if (name === 'health-history') await profileService.refreshProfileCache().catch(() => {})
      if (!isChallengeDone) return
      // The challenge may have a new copy by now. If that can't be looked up, the known one opens.
      return quizService.getCurrentStageChallenge(ownChallenge).catch(() => ({ latest_completed_msc_id: ownChallenge }))
    }, next, {
      success: translate('Your answers have been saved.'), failure: translate('Your answers could not be saved. Please send them again.'),
      entry: () => form.answers,
    })
  }
  function submitQuiz(): Promise<void> {
    if (form.screen === 'confirm') trackWay(' - Clicked Complete')
    return send((copies) => {
      if (!modalInstance) return finish(copies)
      form.turnTo(form.step, 'answers')
      if (isContent(form.answers)) after(TIME_TO_READ, vm.closeModal)
    })
  }
  function finish(copies?: LatestStageChallenge) {
    if (!copies) return void leadBack('profile', {}, { replace: true })
    const { latest_completed_msc_id: challengeId } = copies
    if (challengeId) void leadBack(challengeDetails, {}, { with: { challengeId }, replace: true })
    else void leaveFor('journey_detail', { journeyId: from.params!.journeyId }, { replace: true })
  }

  // Help for dissatisfied members

  function setUpCall() { return send(() => leaveFor('support_schedule_call', { appointment_type: 'satisfaction_survey' }, { replace: true })) }
  function sendSupportEmail() {
    return vm.asking.send(() => quizService.sendSatisfactionSurveySupportEmail({ survey: name }), () => {
      vm.isHelpOnItsWay = true
      form.turnTo(form.step, 'confirm')
    })
  }

  // Leaving

  function goBack(replace = false) {
    void leadBack('health_assessments', {}, { replace })
  }
  /** Opens a page to add a record, and then comes back to the answers. */
  function goToState(state: string, target: RouteParams = {}) {
    keepPlace()
    void openPage(state, target, { waits: true })
  }
  /** Opens a page to get help there, not to bring an answer back. */
  function seek(state: string, target: RouteParams = {}) {
    keepPlace()
    void openPage(state, target)
  }
  function follow(path: string) {
    keepPlace()
    openPath(path)
  }
  function keepPlace() { if (!modalInstance && vm.isIntroduced && form.screen !== 'answers') form.draft.set({ ...begun(), isLeft: true }) }
  /** What links in the quiz's texts may do. */
  function act(action: string) {
    const actions: Record<string, (() => void) | undefined> = {
      goToMedicalHelp: () => seek(['doctors_list', 'talk_to_doctor'].find((page) => pageOpens(page)) ?? 'support'),
      goToScheduleCall: () => pageOpens('support_schedule_call')
        ? seek('support_schedule_call', { appointment_type: 'social_determinant' }) : seek('support'),
      knowledgeCenterArticle: () => seek('knowledge_center_article', { ...vm.employerProgram }),
      goToHistorySurvey: () => seek('medical_history_quiz'),
      reloadState: () => void router.stateService.reload(),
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
  function trackWay(event: string) {
    if (name !== covid19checkersurvey) track(event)
  }
  return vm
}
export type JourneyQuizCtrl = ReturnType<typeof JourneyQuizCtrl>
