import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ChallengeCareNeed } from '@/shared/commonUtils/dialogs/journeys/handleChallengeCompleteModalRedirection'

/** A challenge as all members share it. Names and other texts of challenges hold markup. */
export interface JourneyChallenge {
  name: string
  icon?: string
  image?: string
  /** Key of `clientLogos`. */
  company?: string
  client_specific_challenge?: boolean
  /** 1: a video, 3: a picture. */
  challenge_content_type?: number
  video_url?: string
  /** 101 to 108: by its quiz, by an action in the app, by a link, by hand, or by several of them. */
  completion_method: number
  /** Identity of its questionnaire. A quiz without one is of the older kind. */
  challenge_questionnaire?: string
  internal_action_url?: string
  internal_action_button_text?: string
  intra_app_redirection_url?: string
  button_text?: string
  external_url?: string
  /** Its completion is announced by a toast. */
  show_toaster?: boolean
  content_provider?: { logo?: string, disclaimer?: string, copyright_text?: string }
  challenge_content?: {
    video_transcript?: string
    quiz_button_text?: string
    manual_button_text?: string
    internal_action_button_text?: string
    external_action_button_text?: string
  }
}

/** The member's own copy of a challenge. In addresses `challengeId` is the id of this copy, except in `/challenge/` links. */
export interface MemberStageChallenge {
  id: number
  challenge: JourneyChallenge
  /** Replaces the challenge's name. */
  name?: string
  points?: number
  level: number
  stage: number
  completed_date?: string | null
  completion_process?: number
  description?: string
  /** In place of `description`. */
  html_description?: string
  quiz_challenge_content?: string
  teaser?: string
  challenge_sub_class?: ChallengeCareNeed
  my_health_journey_id: number
  done_button_redirect_url?: string
}

export interface ChallengePage { next?: string | null, results: MemberStageChallenge[] }
/** `initial_datetime` is when the list was first requested, so that its pages fit together. */
export interface ChallengeQuery { page: number, page_size: number, initial_datetime: string }
export interface ChallengeSearch { initial_datetime: string, search_text: string }
export interface ChallengeChoice { id: number, name: string }

export interface Rank { level_name: string, rank_name: string, points: number }
/** Where the member stands, and the stages of one level. */
export interface JourneyDetail {
  current_level: number
  current_stage: number
  level?: {
    level_number?: number | null
    /** By stage number. */
    stages?: Record<string, { completed_date?: string | null, challenges: MemberStageChallenge[] }>
  } | null
  stages_per_level: number
  current_points?: number | null
  /** Empty if the client has no rewards. */
  min_reward_redeem_points?: number | null
  /** Empty without a goal. */
  targeted_reward?: Partial<{ id: number, name: string, points: number }>
  /** Only clients with ranks have them. */
  level_details?: {
    /** Empty before the first rank. */
    current_level?: Partial<Rank> | null
    /** Empty at the top. */
    next_level?: Partial<Rank> | null
    total_earned_points?: number | null
  } | null
}

/** `modal_sequence` picks one of three texts. */
export interface LowChallengeNotice { show_modal: boolean, modal_sequence: number }

/** The older quiz of a challenge. */
export interface ChallengeQuizQuestion { id: number, question: string, answers: { id: number, answer: string }[] }
export interface ChallengeQuizAnswer { question: number, answers: number[] }
/** One right answer. A question with several right answers has several rows. */
export interface ChallengeQuizResult {
  question: Pick<ChallengeQuizQuestion, 'id' | 'question'>
  is_correct: boolean
  no_correct_answer: boolean
  /** May be missing if the question has no right answer. */
  correct_answer?: { answer?: string, message?: string } | null
}

export interface CareNeedChallenge {
  id: number
  challenge: Pick<JourneyChallenge, 'name' | 'icon'>
  teaser?: string
  is_completed?: boolean
  points?: number
}
export interface CareNeedAction {
  is_button_visible?: boolean
  button_text?: string
  button_url?: string
  is_internal_url?: boolean
  is_extra_info_visible?: boolean
  extra_info?: string
}
export interface CareNeedWithChallenges extends CareNeedAction {
  care_need_title: string
  care_need_info_text?: string
  /** Questionnaire about why the care need doesn't apply. */
  questionnaire_id?: string
  learn_more_challenges?: CareNeedChallenge[]
  take_action_challenges?: CareNeedChallenge[]
  internal_action_url?: string
  journey_id: number
}
export interface CareNeedDetail {
  title: string
  shorthand_name?: string
  points?: number
  is_verifying?: boolean
  /** Missing if the member has no journey. */
  challenges?: CareNeedChallenge[] | null
  redirect_button_data?: CareNeedAction
  completion_questionnaire_id?: string
  dismissal_questionnaire_id?: string
  journey_id: number
}

export interface MemberJourney { id: number, name: string }
export interface JourneyBadge { id: number, title: string, image?: string }

const { badges_list, care_need_challenges, care_need_detail, get_eligible_msc_id, journeys_list, journey_challenge } =
  OV_CONSTANTS.APIUrls.endpoints

export class JourneysService {
  constructor(private services: Services) {}
  readonly #announced = new Set<number>()

  // Journeys

  getMemberJourneys = () => this.#one(journeys_list).get<MemberJourney[]>()
  getMemberJourneyDetail = (journeyId: number, query?: object) =>
    this.#one(journeys_list, journeyId).inBackground().get<MemberJourney[]>(query)
  getCurrentStageChallenges = (query: ChallengeQuery) =>
    this.#one(journeys_list, journey_challenge.current_stage_detail).inBackground().get<ChallengePage>(query)
  getLevelDetail = (journeyId: number, query: { level?: number | null }) =>
    this.#one(journeys_list, journey_challenge.level_completed_stages, journeyId).inBackground().get<JourneyDetail>(query)
  /** Whether the notice that few challenges are left is due. If so, the platform counts it as shown. */
  getLowChallengeModalDetail = () =>
    this.#one(journeys_list, journey_challenge.update_low_challenge_modal).inBackground().post<LowChallengeNotice>()
  getBadgesList = () => this.#one(badges_list).get<JourneyBadge[]>()

  // Challenges

  getChallengeTypeAheadResults = (search: ChallengeSearch) =>
    this.#one(journeys_list, journey_challenge.challenge_typeahead).inBackground().get<ChallengeChoice[]>(search)
  getFilteredChallenges = (query: ChallengeSearch & ChallengeQuery) =>
    this.#one(journeys_list, journey_challenge.challenge_search).inBackground().get<ChallengePage>(query)
  /** The member's own copy of a challenge, when there is one. */
  getEligibleMscId = (challengeId: number) =>
    this.#one(get_eligible_msc_id, challengeId).inBackground().get<{ msc_id?: number | null }>()
  getMemberStageChallengeDetail = (mscId: number) => this.#challenge(mscId).get<MemberStageChallenge>()
  completeManualChallenge = (mscId: number) =>
    this.#challenge(mscId, journey_challenge.complete_manual).put<MemberStageChallenge>()
  toggleChallengeDeferral = (mscId: number, body: { toggle_to_defer: boolean }) =>
    this.#challenge(mscId, journey_challenge.toggle_challenge_deferral).put(body)

  // The older quiz of a challenge

  getChallengeQuizQuestions = (mscId: number) =>
    this.#challenge(mscId, journey_challenge.quiz_questions).get<ChallengeQuizQuestion[]>()
  getChallengeQuizQuestionResult = (mscId: number) =>
    Promise.all([this.getChallengeQuizQuestions(mscId), this.getChallengeQuizResult(mscId)])
  updateChallengeQuestionAnswer = (mscId: number, answers: ChallengeQuizAnswer[]) =>
    this.#challenge(mscId, journey_challenge.quiz_questions).post(answers)
  getChallengeQuizResult = (mscId: number) =>
    this.#challenge(mscId, journey_challenge.quiz_results).get<ChallengeQuizResult[]>()

  // Care needs

  getCareNeedChallenges = (careNeedId: number) => this.#one(care_need_challenges, careNeedId).get<CareNeedWithChallenges>()
  getCareNeedDetail = (careNeedId: number) => this.#one(care_need_detail, careNeedId).get<CareNeedDetail>()

  // Each completed challenge is announced once in a run of the app

  isChallengeNotCompleted = (mscId: number) => !this.#announced.has(mscId)
  setChallengeCompleted(mscId: number) { this.#announced.add(mscId) }

  #one = (...path: (string | number)[]) => this.services.Divurodarez.one(...path)
  /** No error pages: the screens show failures themselves. */
  #challenge = (mscId: number, path = '') => this.#one(journey_challenge.base, mscId, path).inBackground()
}

declare module '@/core/orvia' {
  interface RootScope { completedChallenges?: MemberStageChallenge[] }
  interface Services { journeysService: JourneysService }
}
Orvia.service('journeysService', (services) => new JourneysService(services))
