import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'
import type { RootScope } from '../orvia'
import { fetchAreas } from '../screens'
import { recordsOf } from './recordsOf'

export interface AchievedLevelDetails {
  level_name?: string
  level_position?: number
  points?: number
  profile_pic?: string
  rank_name?: string
  rank_position?: number
  colors?: { dark?: string, light?: string, pill?: string, pill_text?: string }
}
type Challenges = NonNullable<RootScope['completedChallenges']>

export interface GamificationFields {
  /** Only in answers to sign-in. Their rewards were announced before, so they are skipped. */
  auth_token?: string
  achieved_level_details?: AchievedLevelDetails
  nps_events?: string[]
  badge_ids?: number[]
  completed_challenges?: Challenges
}

/** Runs `tell` once the code behind sign-in has loaded, which brings the dialogs and services for rewards. */
function onceThere(tell: () => unknown) {
  fetchAreas().then(tell).catch(Orvia.services.commonUtils.captureException)
}

export function announceRewards({ auth_token, achieved_level_details, nps_events, badge_ids }: GamificationFields) {
  if (auth_token) return
  const hasNewLevel = Object.keys(achieved_level_details ?? {}).length > 0
  if (hasNewLevel) onceThere(() => Orvia.services.commonUtils.openLevelUpModal(achieved_level_details!))
  if (nps_events?.length) onceThere(() => askForOpinion(nps_events))
  if (badge_ids?.length) onceThere(() => announceBadges(badge_ids))
}

async function askForOpinion(events: string[]) {
  const { $featureFlags, commonUtils } = Orvia.services
  if ($featureFlags.fetchedFeatureFlags.useNPSService) {
    await Orvia.services.npsUtils.getQuestionnaireAndTriggerNpsModal(events)
  } else await commonUtils.getEligibleEventAndTriggerNpsModal(events)
}

async function announceBadges(badge_ids: number[]) {
  try {
    const answer = await Orvia.services.achievementService.checkBadgeEligibility({ badge_ids })
    for (const badge of recordsOf(answer.newly_unlocked_badges)) {
      Orvia.rootScope.notification.next({ ...badge, type: OV_CONSTANTS.TOASTS_TYPES.badge })
    }
  } catch { /* If new badges can't be announced, the badges page still shows them. */ }
}

export function announceChallenges({ completed_challenges }: GamificationFields) {
  if (!completed_challenges?.length) return
  // Callers read this right after the answer, so don't wait for the code behind sign-in.
  Orvia.rootScope.hasCompletedChallenge = true
  onceThere(() => addChallenges(completed_challenges))
}

/** Adds each challenge only once in a run of the app, in the server's order. */
function addChallenges(completed: Challenges) {
  const { rootScope, services: { journeysService } } = Orvia
  const added: Challenges = []
  for (const challenge of recordsOf(completed)) {
    if (!journeysService.isChallengeNotCompleted(challenge.id)) continue
    journeysService.setChallengeCompleted(challenge.id)
    added.push(challenge)
  }
  rootScope.completedChallenges = [...added, ...rootScope.completedChallenges ?? []]
  Orvia.broadcast('newChallengeCompleted')
}

declare module '../orvia' {
  interface RootScope {
    hasCompletedChallenge?: boolean
  }
}
