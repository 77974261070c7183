import { leaveFor } from '@/core/openPage'

export interface ChallengeCareNeed { id?: number | null, completed_all_challenges?: boolean }

/** Opens the page with the next challenge: the care need of the completed one, else the journey. */
export function handleChallengeCompleteModalRedirection(
  { challenge_sub_class: careNeed }: { challenge_sub_class?: ChallengeCareNeed | null }, journeyId?: number | null,
): void {
  // Reload the page if it is open already: it still shows the challenge as not done.
  const anew = { reload: true }
  if (!careNeed?.id) void (journeyId ? leaveFor('journey_detail', { journeyId }, anew) : leaveFor('journeys'))
  else if (careNeed.completed_all_challenges) void leaveFor('clinical_summary', {}, anew)
  else void leaveFor('care_need_detail', { careNeedId: careNeed.id }, anew)
}
