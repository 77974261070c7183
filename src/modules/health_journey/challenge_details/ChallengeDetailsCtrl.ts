/*
 * Shows one challenge and offers the ways to complete it. `vm.item` holds the challenge, and the
 * title, the buttons and the link to the response are computed from it, so replacing
 * `vm.item.data` updates them together. Quiz, action and link lead to other pages, while
 * completion by hand is sent from here. A challenge may also be completed elsewhere, so it is read
 * again after pending sends and when the page is back in front.
 */
import { computed, nextTick, reactive, watch } from 'vue'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { focusPage } from '@/core/focusPage'
import { mayChange } from '@/core/guard/mayChange'
import { pageOpens, pathOpens } from '@/core/guard/pathOpens'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage, openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { announceChallenges } from '@/core/rest/rewards'
import type { ScreenInputs } from '@/core/screens'
import { sending, whenSent } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { plainText } from '@/core/texts/plainText'
import { titlePage } from '@/core/titlePage'
import { readWayBack } from '@/core/wayBack'
import { whenBackInFront } from '@/core/whenBackInFront'
import type { MemberStageChallenge } from '../journeysService'
import { journeyDrawnUp } from '../myJourneyId'
import { useJourneySettings } from '../useJourneySettings'

const {
  CHALLENGE_COMPLETED_MIXPANEL_TEXT, CHALLENGE_DETAIL_MIXPANEL_TEXT, LANDING_PAGE, QUIZ_COMPLETION_PROCESS, settings: { NOT_FOUND },
} = OV_CONSTANTS
const FAILURE = 'An error occurred while loading challenge detail. Please contact us at [[email]].'

/** Values of `completion_method` that offer a quiz, an action in the app, a link, or completion by hand. */
const BY_QUIZ = [101, 105, 106, 108]
/**
 * The lists overlap: 101, 102 and 103 offer one way each, 105 a quiz and an action, 106 a quiz and
 * a link, 107 an action and a link, and 108 all three.
 */
const BY_ACTION = [102, 105, 107, 108]
const BY_LINK = [103, 106, 107, 108]
const BY_HAND = 104
const VIDEO = 1
/** Old path of `find_a_doctor`. */
const PROVIDERS = '/medical/find-doctor/'

/**
 * A button of the page: `act` runs when it is pressed.
 */
interface ChallengeAction { text: string, act(): unknown, isDisabled?: boolean }

export function ChallengeDetailsCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, dynamicSettingsService, journeysService, mixPanelService, onboardingFactory } = services
  const { challengeId, journeyId } = params as { challengeId: number, journeyId: number }
  const settings = useJourneySettings()
  // A function, so that the right is asked for whenever the actions are computed, not once for the
  // life of the page.
  const mayAct = () => mayChange('journeys')
  // Read once, as the page is set up; `goBack` later relies on these values.
  const { back, params: from = {} } = readWayBack()

  const vm = reactive({
    objective: computed((): string => settings.value.objective_name || translate('Challenge')),
    quiz: computed((): string => settings.value.associated_quiz_name || translate('Quiz')),
    title: computed((): string => titleOf(vm.item.data)),
    /** True by default: "Rewards" also shows while the settings load, or if they fail. */
    hasRewards: Orvia.rootScope.memberPermissions?.rewards_permission ?? true,
    hasPoints: false,
    item: loading(() => journeyDrawnUp().then(() => journeysService.getMemberStageChallengeDetail(challengeId))),
    isMissing: computed((): boolean => (vm.item.error as ApiError | undefined)?.status === NOT_FOUND),
    failure: translateMarkup(FAILURE),

    isPlayerReady: false,
    hasEnded: false,
    /** The video has to end before a challenge can be completed by hand. */
    isWatching: computed((): boolean => isVideo(vm.item.data) && !vm.hasEnded),
    showsTranscript: false,
    // Needs a loaded challenge, as level and stage are taken from it.
    failVideo: () => {
      const { level, stage } = vm.item.data!
      commonUtils.videoErrorModal(params, 'journey_detail', { journeyId, level, stage })
    },

    actions: computed((): ChallengeAction[] => actionsOf(vm.item.data)),
    hasResponse: computed((): boolean => {
      const { challenge, completed_date, completion_process } = vm.item.data ?? {}
      // `completed_date` has to be tested first: until the challenge has loaded, `challenge` is
      // undefined, and reading its method would throw.
      return !!completed_date && completion_process === QUIZ_COMPLETION_PROCESS && BY_QUIZ.includes(challenge!.completion_method)
    }),
    completing: sending(() => translateMarkup(FAILURE)),
    /** The acting member lacks the right for what they pressed. */
    isRefused: false,
    viewResponse, goBack,
    openRewards: () => void openPage('rewards'),
  })

  const isVideo = (item?: MemberStageChallenge) => item?.challenge.challenge_content_type === VIDEO && !!item.challenge.video_url
  function titleOf(item?: MemberStageChallenge) {
    // Level and stage show only for a completed challenge that has a level, such as "Challenge
    // (Level 2 - Stage 3)". Only an explicit false switches them off; while the setting is
    // missing, they show.
    if (!item?.completed_date || !item.level || settings.value.show_level_and_stages === false) return vm.objective
    return translate('[[journeyItemName]] (Level [[level]] - Stage [[stage]])', {
      journeyItemName: vm.objective, level: item.level, stage: item.stage,
    })
  }

  // Lists the buttons in a fixed order: quiz, action, link, by hand. A challenge with a completion
  // date gets none, which is what removes the button after `completeByHand`.
  function actionsOf(item?: MemberStageChallenge): ChallengeAction[] {
    if (!item || item.completed_date) return []
    const { button_text, challenge_content, completion_method: method, ...challenge } = item.challenge
    const labels = challenge_content ?? {}
    const complete = translate('Complete')
    const actions: ChallengeAction[] = []
    if (BY_QUIZ.includes(method) && mayAct()) actions.push({ text: labels.quiz_button_text || complete, act: () => takeQuiz(item) })
    // Action and link don't depend on `mayAct`: they show without the right, and `follow` refuses
    // when they are pressed. Quiz and completion by hand are left out instead.
    if (BY_ACTION.includes(method) && leadsOn(challenge.internal_action_url)) {
      const text = challenge.internal_action_button_text || labels.internal_action_button_text || complete
      actions.push({ text, act: () => follow(challenge.internal_action_url!, plainText(challenge.name)) })
    }
    const link = button_text || labels.external_action_button_text
    // Unlike the others, a link has no default label, so without a text there is no button.
    if (BY_LINK.includes(method) && leadsOn(challenge.intra_app_redirection_url) && link) {
      actions.push({ text: link, act: () => follow(challenge.intra_app_redirection_url!) })
    }
    if (method === BY_HAND && mayAct()) {
      actions.push({ text: labels.manual_button_text || complete, act: completeByHand, isDisabled: vm.isWatching })
    }
    return actions
  }

  // A challenge with a `challenge_questionnaire` opens the questionnaire page, any other the older
  // quiz. `viewResponse` makes the same choice for the answers, so change both together.
  function takeQuiz({ challenge: { challenge_questionnaire: questionnaireIdentity } }: MemberStageChallenge) {
    const state = questionnaireIdentity ? 'questionnaire_questions' : 'journey_quiz_questions'
    void openPage(state, { journeyId, challengeId, questionnaireIdentity })
  }
  function viewResponse() {
    const { challenge_questionnaire: questionnaireIdentity } = vm.item.data!.challenge
    if (questionnaireIdentity) {
      void openPage('questionnaire_response', { questionnaireIdentity, memberStageChallengeId: challengeId })
    } else void openPage('journey_quiz_answers', { journeyId, challengeId })
  }

  // The old provider path is checked by the name of its page, other addresses by their path. An
  // empty address leads nowhere, so its button is left out.
  const leadsOn = (address?: string) => !!address && (address === PROVIDERS ? pageOpens('find_a_doctor') : pathOpens(address))
  function follow(address: string, challengeName = '') {
    // The demo opens before any right is checked.
    if (address === '/demo/') return void onboardingFactory.openDemoModal('journey_challenge_detail')
    const leadsToProviders = address === PROVIDERS
    // Set anew on each press, so a permitted one also clears an earlier refusal. The provider page
    // asks for the right to 'doctors', other addresses for 'journeys'.
    vm.isRefused = !mayChange(leadsToProviders ? 'doctors' : 'journeys')
    if (vm.isRefused) return scrollTo(0, 0)
    if (leadsToProviders) void openPage('find_a_doctor')
    else {
      // '/log/?day=1' with the name "Walk & talk" becomes
      // '/log/?day=1&challengeName=Walk%20%26%20talk'. Without a name, as for links, the query is
      // empty and the address stays as it is.
      const query = challengeName && `${address.includes('?') ? '&' : '?'}challengeName=${encodeURIComponent(challengeName)}`
      openPath(address + query)
    }
  }

  // `tell` runs as part of the sending and passes the completed challenge on to the handler, which
  // puts it on the page and then reads it again.
  function completeByHand() {
    return vm.completing.send(() => journeysService.completeManualChallenge(challengeId).then(tell), (completed) => {
      // Shows as completed at once: until `load` is done, the button would complete it again.
      vm.item.data = completed
      void vm.item.load()
    }, {
      failure: translate('Your challenge could not be completed. Please try again.'),
      // If the server already has a completion date, the challenge is announced just as after a
      // normal send. Otherwise the result is undefined.
      async found() {
        const item = await journeysService.getMemberStageChallengeDetail(challengeId)
        return item.completed_date ? tell(item) : undefined
      },
    })
  }
  // Returns its argument, so that it can stand in a promise chain between the request and whatever
  // uses the completed challenge.
  function tell(completed: MemberStageChallenge) {
    const { challenge: { name }, level, stage } = completed
    mixPanelService.trackEvent(CHALLENGE_COMPLETED_MIXPANEL_TEXT, { name, challengeId, other: `Level: ${level}, Stage:${stage}` })
    announceChallenges({ completed_challenges: [completed] })
    return completed
  }

  function goBack() {
    // The first step back only closes the refusal or the transcript; the next one leaves the page.
    if (vm.isRefused || vm.showsTranscript) {
      vm.isRefused = vm.showsTranscript = false
      return
    }
    // The landing page comes first, then the journey or the programs named in the way back, and
    // the dashboard if neither is. The `journeyId` tested here is that of the way back, not the
    // one in this page's address.
    if (back === LANDING_PAGE) void leadBack('dashboard')
    else if (from.journeyId) void leadBack('journey_detail', { journeyId: from.journeyId })
    else if (from.program) void leadBack('programs')
    else void leadBack('dashboard')
  }
  // The condition is the reverse of the first test in `goBack`. A further inner step has to be
  // added to both.
  backBySteps(() => !vm.isRefused && !vm.showsTranscript, goBack)

  // If the settings fail, the fallback allows rewards and leaves `points_permission` undefined, so
  // both flags become true. Permissions that arrive without `rewards_permission` turn rewards off,
  // while points are hidden only by an explicit false.
  dynamicSettingsService.memberDynamicSettings().catch(() => undefined).then((settings) => {
    const { points_permission, rewards_permission } = settings?.member_permissions ?? { rewards_permission: true }
    vm.hasRewards = !!rewards_permission
    vm.hasPoints = points_permission !== false
  }, () => {})
  // Tracks the first arrival only: a reload or a completion replaces the data, but `before` is
  // then set.
  watch(() => vm.item.data, (item, before) => {
    if (item && !before) mixPanelService.trackEvent(CHALLENGE_DETAIL_MIXPANEL_TEXT, { name: item.challenge.name })
  })
  // Answers still being sent, or another tab, may complete the challenge, so load it again.
  whenSent(() => vm.item.load())
  whenBackInFront(() => journeysService.getMemberStageChallengeDetail(challengeId), (newer) => {
    // Only a completion is taken over. A challenge that is still open changes nothing, and before
    // the first load there is nothing to replace.
    if (!newer.completed_date || !vm.item.data) return
    vm.item.data = newer
    // An earlier failure to complete it no longer applies.
    vm.completing.failure = undefined
  })
  // The transcript and the challenge both open at their top.
  watch(() => vm.showsTranscript, async () => {
    // Wait until the page has switched its content, or focus and scrolling would apply to the old
    // one.
    await nextTick()
    focusPage()
    scrollTo(0, 0)
  })
  titlePage(() => vm.title)
  return vm
}
export type ChallengeDetailsCtrl = ReturnType<typeof ChallengeDetailsCtrl>
