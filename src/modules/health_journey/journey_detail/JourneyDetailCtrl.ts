import { computed, onScopeDispose, reactive, shallowRef, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { endlessList } from '@/core/loading/endlessList'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { rememberPlace } from '@/core/rememberPlace'
import type { ApiError } from '@/core/rest/client'
import { recordsOf } from '@/core/rest/recordsOf'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { sending, whenSent } from '@/core/sending/sending'
import type { ClientFeatures, MemberPermissions } from '@/core/settings/records'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { plainText } from '@/core/texts/plainText'
import { titlePage } from '@/core/titlePage'
import { isMobileView } from '@/shared/commonUtils/device/isMobileView'
import { showSnackBar } from '@/shared/snack_bar/showSnackBar'
import type { ResetItem } from '@/shared/swipe_action/resetItem'
import type { ChallengeChoice, ChallengePage, JourneyDetail, MemberStageChallenge } from '../journeysService'
import { journeyDrawnUp } from '../myJourneyId'
import { introduceJourney, offerGoal, openLowChallengeNotice } from './journeyDialogs'
import { rankProgress, shareOf } from './progress'
import type { Progress } from './progress'

const { HEALTH_JOURNEY_MIXPANEL_TEXT, numericConstants: { SEARCH_MINIMUM_CHARACTERS }, settings: { BAD_REQUEST, NOT_FOUND } } = OV_CONSTANTS
const PAGE = 25
/** The current time, for requests: the server lists the challenges as they were then. */
const now = () => new Date().toISOString().replace('T', ' ').replace('Z', '')
const NO_JOURNEY = 'You do not have any [[journeyPageName]] objectives at this time. Please check back again soon!'

/** The member's way through stages and levels: what is open now, and what they have done. */
export function JourneyDetailCtrl(services: Services, { params }: ScreenInputs) {
  const { dynamicSettingsService, journeysService, mixPanelService } = services
  /** Time sent with each page of the open challenges. A search has its own, `searchedAt`. */
  let openedAt = now()
  const lastSearch = rememberPlace('journey_detail', (): string => vm.asked) ?? ''
  let searchedAt = lastSearch ? openedAt : undefined
  const mayAct = mayChange('journeys')
  let isHere = true
  onScopeDispose(() => { isHere = false })
  const track = (event: string, properties?: Record<string, unknown>) =>
    mixPanelService.trackEvent(event, properties, true, HEALTH_JOURNEY_MIXPANEL_TEXT, 'My Health Journey')

  const vm = reactive({
    /** All allowed by default: points also show while the settings load, or if they fail. */
    permissions: Orvia.rootScope.memberPermissions ?? { points_permission: true, rewards_permission: true } as MemberPermissions,
    settings: {} as NonNullable<ClientFeatures['journey_settings']>,
    title: computed((): string => vm.settings.journey_detail_page_name || translate('My Health Journey')),
    showsLevels: computed((): boolean => vm.settings.show_level_and_stages !== false),
    hasRanks: computed((): boolean => {
      const { level_rank_permission, rewards_permission } = vm.permissions.reward_system_permission ?? {}
      return !!level_rank_permission && !rewards_permission
    }),

    journey: loading(loadLevel),
    failure: computed((): string | Markup => failureOf(vm.journey.error as ApiError | undefined)),
    noJourney: computed((): string => translate(NO_JOURNEY, { journeyPageName: vm.settings.objective_name || translate('Health Journey') })),

    // Level and stage come from the address, but never lie beyond the current ones.
    level: computed((): number => clamp(Number(params.level) || currentLevel(), currentLevel())),
    stage: computed((): number => clamp(Number(params.stage) || currentStage(), currentStage())),
    isPastLevel: computed((): boolean => vm.level < currentLevel()),
    isNow: computed((): boolean => !vm.isPastLevel && vm.stage === currentStage()),
    mayGoBack: computed((): boolean => vm.level > 1 || (!vm.isPastLevel && vm.stage > 1)),
    mayGoOn: computed((): boolean => vm.isPastLevel || vm.stage < currentStage()),
    /** Completed challenges. Those of the current stage only show once that stage has no open challenges. */
    past: computed((): MemberStageChallenge[] => {
      if (vm.isNow && (vm.asked || vm.open.rows.length || !vm.open.isComplete)) return []
      const stages = vm.journey.data?.level?.stages ?? {}
      const shown = vm.isPastLevel ? Object.values(stages) : [stages[vm.stage]]
      return shown.flatMap((stage) => recordsOf(stage?.challenges))
    }),
    goOn: (steps: 1 | -1) => move(steps),
    showNow: () => void noteInAddress({ level: undefined, stage: undefined }),
    /** An older level didn't load, so the page offers the current one. */
    missesLevel: computed((): boolean => !!vm.journey.error && !!params.level),

    goal: computed((): Progress & { id: number } | undefined => goalOf(vm.journey.data)),
    rank: computed((): Progress | undefined => vm.hasRanks ? rankProgress(vm.journey.data?.level_details) : undefined),
    invitation: computed((): string => invitationTo(vm.journey.data)),
    shareOf,

    searchText: lastSearch,
    asked: lastSearch,
    open: endlessList(askOpen),
    mayDefer: mayAct,
    deferred: {} as ResetItem,
    deferring: sending(() => translateMarkup(
      'An error occurred while deferring challenge.Please try again, if problem persists contact us at [[email]].')),
    suggest, search, clearSearch, openChallenge, defer,

    openRewards: () => void openPage('rewards'),
    openTimeline: () => void openPage('reward_timeline'),
    openGoal: () => void openPage('reward_details', { rewardId: vm.goal!.id }),
    openAchievements() { track('Clicked Achievements'); void openPage('achievement_details') },
    goBack: () => { void leadBack('dashboard') },
  })

  const currentLevel = () => vm.journey.data?.current_level ?? 1
  const currentStage = () => vm.journey.data?.current_stage ?? 1
  const clamp = (number: number, most: number) => Math.min(Math.max(number, 1), most)

  async function loadLevel(): Promise<JourneyDetail> {
    await journeyDrawnUp()
    return journeysService.getLevelDetail(params.journeyId as number, { level: params.level as number | undefined })
  }

  function failureOf(error?: ApiError) {
    if (error?.status === BAD_REQUEST) return translate('Oops! You are not enrolled for this journey.')
    if (error?.status === NOT_FOUND) return translate('Oops! The journey you are looking for could not be found.')
    return translateMarkup('An error occurred while loading journey detail page.[[aTag]] Please refresh[[aTagEnd]]. If problem persists, contact administrator.')
  }

  /** Moves by one stage within the current level, and by whole levels in earlier ones. */
  function move(steps: 1 | -1) {
    const stage = vm.stage + steps
    if (!vm.isPastLevel && stage >= 1) return void noteInAddress({ level: undefined, stage: stage < currentStage() ? stage : undefined })
    const level = vm.level + steps
    void noteInAddress({ level: level < currentLevel() ? level : undefined, stage: undefined })
  }

  function goalOf(journey?: JourneyDetail) {
    const { id, name, points } = journey?.targeted_reward ?? {}
    if (!journey || !id || vm.hasRanks || !vm.permissions.rewards_permission) return undefined
    return { id, text: name ?? '', achieved: journey.current_points ?? 0, target: points ?? 0 }
  }
  function invitationTo(journey?: JourneyDetail) {
    if (!journey || !mayAct || journey.targeted_reward?.id || !vm.permissions.rewards_permission) return ''
    return translate((journey.current_points ?? 0) >= (journey.min_reward_redeem_points ?? Infinity)
      ? 'Redeem rewards with all those points!' : 'Choose a reward to work towards!')
  }

  // Open challenges

  async function askOpen(page: number): Promise<ChallengePage> {
    await journeyDrawnUp()
    const query = { page, page_size: PAGE }
    return searchedAt
      ? journeysService.getFilteredChallenges({ ...query, initial_datetime: searchedAt, search_text: vm.asked })
      : journeysService.getCurrentStageChallenges({ ...query, initial_datetime: openedAt })
  }
  async function suggest(text: string): Promise<ChallengeChoice[]> {
    track('Entered Search', { searchTerm: text.trim() })
    const choices = await journeysService.getChallengeTypeAheadResults({ initial_datetime: now(), search_text: text.trim() })
    return recordsOf(choices).map((choice) => ({ ...choice, name: plainText(choice.name) }))
  }
  function search(text: string) {
    const asked = text.trim()
    // Ignore a text that is too short, and an empty one if there is no search to end.
    if (asked ? asked.length < SEARCH_MINIMUM_CHARACTERS : !vm.asked) return
    vm.asked = asked
    searchedAt = vm.asked ? now() : undefined
    if (vm.asked) track('Entered Search', { searchTerm: vm.asked })
    vm.open.rows = []
    vm.deferring.failure = undefined
    void vm.open.restart()
  }
  /** Closes the phone's keyboard, which would cover the list. */
  function clearSearch() { if (isMobileView()) (document.activeElement as HTMLElement).blur() }
  function openChallenge({ challenge, id, name }: Partial<MemberStageChallenge>) {
    if (vm.searchText) track('Clicked Search Result', { challengeId: id, name: name || challenge?.name })
    void openPage('challenge_details', { journeyId: params.journeyId, challengeId: id })
  }

  /** A failed "Undo" shows no error, but is offered again. */
  const undoing = sending(() => undefined)
  async function defer({ id }: MemberStageChallenge) {
    const { currentItem } = vm.deferred
    // "Undo" also shows if the member has left the page.
    const change = () => journeysService.toggleChallengeDeferral(id, { toggle_to_defer: true }).then(() => offerUndo(id))
    await vm.deferring.send(change, () => vm.open.remove((one) => one.id === id), { about: id })
    // If deferring has failed, the row is still in the list: slide it back.
    vm.deferred.reset?.(currentItem)
  }
  function offerUndo(id: number) {
    showSnackBar(translate('Challenge deferred'), {
      actionText: translate('UNDO'),
      onUndo: () => undoing.send(() => journeysService.toggleChallengeDeferral(id, { toggle_to_defer: false }).catch((error: unknown) => {
        offerUndo(id)
        throw error
      }).then(showAnew), undefined, { about: id }),
    })
  }
  /** Reloads the open challenges. If the member has left the page and opened it again meanwhile, reloads the page. */
  function showAnew() {
    if (isHere) {
      openedAt = now()
      searchedAt &&= openedAt
      void vm.open.restart()
    } else if (router.globals.current.name === 'journey_detail') void router.stateService.reload()
  }

  // Dialogs

  /** Opens the dialogs, as soon as the journey has loaded. */
  const news = shallowRef<() => void>()
  async function learnNews() {
    const [settings, features] = await Promise.all([
      dynamicSettingsService.memberDynamicSettings().catch(() => undefined), dynamicSettingsService.clientFeatures(),
    ])
    if (settings) vm.permissions = settings.member_permissions ?? {}
    vm.settings = features.journey_settings ?? {}
    // Wait until a new journey is ready: while it has few challenges, the
    // platform would praise the member for having completed nearly all.
    await journeyDrawnUp()
    if (!isHere) return
    const notice = mayAct ? await journeysService.getLowChallengeModalDetail().catch(() => undefined) : undefined
    news.value = () => {
      // Without settings no goal is offered: the client may have no rewards.
      const rewardsEnabled = !!settings?.member_permissions?.rewards_permission
      if (notice?.show_modal) openLowChallengeNotice(notice.modal_sequence)
      // If the features failed to load, don't open this dialog: the client may have switched it off.
      if (features.status === undefined && vm.settings.show_modals !== false) void introduceJourney(rewardsEnabled)
      const hasGoal = !!vm.journey.data!.targeted_reward?.id
      if (mayAct && rewardsEnabled && !hasGoal && !vm.isPastLevel) void offerGoal(() => isHere)
    }
  }
  watch(() => vm.journey.data && news.value, (tellNews) => tellNews!(), { once: true })

  watch(() => params.level, () => void vm.journey.load())
  // New challenges may have come while the member looked at older stages.
  watch(() => vm.isNow, (isNow) => { if (isNow) showAnew() })
  // Take the current stage out of the address, which would still open it when the member has reached a later one.
  watch(() => !!vm.journey.data && vm.isNow && !!(params.level || params.stage), (isNamed) => { if (isNamed) vm.showNow() })
  watch(() => vm.searchText, (text) => { if (!text && vm.asked) search('') })
  // Changes still being sent may complete a challenge or set a goal, so reload once they are sent.
  whenSent(() => {
    showAnew()
    void vm.journey.load()
  })
  titlePage(() => `${translate('Journey')} - ${vm.title}`)
  void learnNews()
  return vm
}
export type JourneyDetailCtrl = ReturnType<typeof JourneyDetailCtrl>
