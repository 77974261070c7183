/*
 * Maps the addresses for journeys and their challenges, quizzes and questionnaires, rewards and
 * achievements. Path parameters carry the ids from one level to the next, so a challenge inside a
 * journey needs both `journeyId` and `challengeId`. Access is described by data beside the screen:
 * `kinfoldSection` may be a name, a list of names or a function of the parameters, and the journey
 * and challenge routes also list `memberPermissions`. Code that reads `kinfoldSection` must
 * therefore handle these three forms. Old addresses are redirected with `forward`, which keeps the
 * ids they declare.
 */
import type { RouteState } from '@/core/routes'
import { forward } from './forward'

/**
 * /journeys/3/challenge/7/ redirects to `challenge_details` with the same ids, whose path says
 * "challenges". `challengeId` is an integer there, but in `video_transcript` it is a string of
 * lowercase hex digits and hyphens, so don't treat the two as one type. `questionnaireIdentity`
 * follows that same pattern, and an uppercase letter keeps the address from matching.
 * /rewards/history/ can't be taken for a reward, because `rewardId` accepts only an integer. In
 * `questionnaire_response`, `responseData` and `memberStageChallengeData` are in no address and
 * are null after opening a link. `quiz_base` compares `quiz` exactly, so other spellings get
 * 'healthSurvey'.
 */
export const journeys = [
  {
    name: 'journeys', url: '/journeys/?params', template: 'journeyLeadingOn', controller: 'JourneyEntryCtrl', kinfoldSection: 'journeys',
    memberPermissions: ['journey_permission'],
  },
  {
    name: 'journey_detail', url: '/journeys/{journeyId:int}/?params&{level:int}&{stage:int}', template: 'journeyDetail',
    controller: 'JourneyDetailCtrl', reloadOnSearch: false, kinfoldSection: 'journeys', memberPermissions: ['journey_permission'],
    wordsNotFound: true,
  },
  {
    name: 'challenge', url: '/challenge/{challengeId:int}/', template: 'journeyLeadingOn', controller: 'ChallengeLinkCtrl',
    kinfoldSection: 'journeys', memberPermissions: ['journey_permission'], wordsNotFound: true,
  },
  {
    name: 'challenge_details', url: '/journeys/{journeyId:int}/challenges/{challengeId:int}/?params',
    template: 'challengeDetails', controller: 'ChallengeDetailsCtrl', kinfoldSection: 'journeys',
    memberPermissions: ['journey_permission'], wordsNotFound: true,
  },
  {
    name: 'journey_challenge_detail', url: '/journeys/{journeyId:int}/challenge/{challengeId:int}/?params',
    kinfoldSection: 'journeys', memberPermissions: ['journey_permission'],
    redirectTo: forward('challenge_details'),
  },
  {
    name: 'journey_quiz_questions', url: '/journeys/{journeyId:int}/challenges/{challengeId:int}/questions/?params',
    template: 'challengeQuestions', controller: 'ChallengeQuestionsCtrl', kinfoldSection: 'journeys',
    permission: 'all', memberPermissions: ['journey_permission'], wordsNotFound: true,
  },
  {
    name: 'journey_quiz_answers', url: '/journeys/{journeyId:int}/challenges/{challengeId:int}/result/?params',
    template: 'challengeAnswers', controller: 'ChallengeAnswersCtrl', kinfoldSection: 'journeys',
    memberPermissions: ['journey_permission'], wordsNotFound: true,
  },
  {
    name: 'video_transcript', url: '/video-transcript/{challengeId:[0-9a-f-]+}/?params', template: 'videoTranscript',
    controller: 'videoTranscriptCtrl', kinfoldSection: 'journeys', wordsNotFound: true,
  },
  {
    name: 'quiz_base', url: '/quiz/:quiz/?params&pageState&challengeName&{isEdit:bool}', template: 'journeyQuiz',
    controller: 'JourneyQuizCtrl', bottomTabKey: 'MY_HEALTH_TABS',
    // The answers of the "teladoc" quiz request a doctor's call, so it needs another right than surveys.
    kinfoldSection: ({ quiz }) => quiz === 'teladoc' ? 'teladoc' : 'healthSurvey', wordsNotFound: true,
  },
  {
    name: 'medical_history_quiz', url: '/medical-history-quiz/?params&{isEdit:bool}', template: 'medicalHistoryQuizPage',
    controller: 'MedicalHistoryQuizPageCtrl', bottomTabKey: 'MY_HEALTH_TABS',
    kinfoldSection: 'healthSurvey',
  },
  {
    name: 'assessment_detail', url: '/assessment/detail/{questionnaireIdentity:[0-9a-f-]+}/?params&currentSection',
    template: 'questionnaireDetail', controller: 'AssessmentCtrl',
    kinfoldSection: 'healthSurvey', permission: 'all', wordsNotFound: true,
  },
  {
    name: 'questionnaire_questions',
    url: '/questionnaire/{questionnaireIdentity:[0-9a-f-]+}/?params&journeyId&challengeId&currentSection',
    template: 'questionnaireDetail', controller: 'QuestionnaireDetailCtrl',
    kinfoldSection: 'journeys', permission: 'all', wordsNotFound: true,
  },
  {
    name: 'questionnaire_response',
    url: '/questionnaire/{questionnaireIdentity:[0-9a-f-]+}/result/?params&memberStageChallengeId&challengeJustCompleted&{hasMoreChallenges:bool}',
    template: 'questionnaireResponse', controller: 'QuestionnaireResponseCtrl',
    params: { responseData: null, memberStageChallengeData: null }, kinfoldSection: ['journeys', 'healthSurvey'],
  },
  {
    name: 'rewards', url: '/rewards/?params', template: 'rewards', controller: 'RewardsCtrl',
    kinfoldSection: 'journeys',
  },
  {
    name: 'rewards_history', url: '/rewards/history/?params', template: 'rewardsHistory',
    controller: 'RewardsHistoryCtrl', kinfoldSection: 'journeys',
  },
  {
    name: 'reward_history_detail', url: '/rewards/history/{id:int}/?params', template: 'rewardHistoryDetail',
    controller: 'RewardHistoryDetailCtrl', kinfoldSection: 'journeys',
  },
  {
    name: 'reward_details', url: '/rewards/{rewardId:int}/?params', template: 'rewardDetails',
    controller: 'RewardDetailsCtrl', kinfoldSection: 'journeys',
  },
  {
    name: 'claim_reward', url: '/rewards/{rewardId:int}/claim/?isTarget&params', template: 'claimRewards',
    controller: 'ClaimRewardCtrl', kinfoldSection: 'journeys', permission: 'all',
  },
  {
    name: 'reward_partner_details', url: '/reward-partner/{rewardPartnerId:int}/?back&params',
    template: 'rewardPartnerDetail', controller: 'RewardPartnerDetailsCtrl', kinfoldSection: 'journeys',
    wordsNotFound: true,
  },
  {
    name: 'reward_timeline', url: '/reward-timeline/?params', template: 'rewardTimeline',
    controller: 'RewardTimelineCtrl', kinfoldSection: 'journeys',
  },
  {
    name: 'static_rewards_in_rewards_system', url: '/rewards-system/rewards/?params',
    redirectTo: forward('rewards'),
  },
  {
    name: 'achievement_details', url: '/achievement/?params', template: 'achievementDetail',
    controller: 'AchievementDetailCtrl', kinfoldSection: 'journeys',
  },
  {
    name: 'badge_details', url: '/achievement/badge/{badgeId:int}/?params&badgeRawTitle', template: 'badgeDetail',
    controller: 'BadgeDetailCtrl', kinfoldSection: 'journeys',
  },
  { name: 'badges_list', url: '/achievement/badges/?params', redirectTo: forward('achievement_details') },
] as const satisfies readonly RouteState[]
