import { leaveFor } from '@/core/openPage'

/** The care need that a challenge belongs to. */
export interface ChallengeCareNeed { id?: number | null, completed_all_challenges?: boolean }

/** Where a member who asked for the next challenge goes on: in the care need it belonged to, else in the journey. */
export function handleChallengeCompleteModalRedirection(
  { challenge_sub_class: careNeed }: { challenge_sub_class?: ChallengeCareNeed | null }, journeyId?: number | null,
): void {
  // Whoever is there already still sees what is done by now as open.
  const anew = { reload: true }
  if (!careNeed?.id) void (journeyId ? leaveFor('journey_detail', { journeyId }, anew) : leaveFor('journeys'))
  else if (careNeed.completed_all_challenges) void leaveFor('clinical_summary', {}, anew)
  else void leaveFor('care_need_detail', { careNeedId: careNeed.id }, anew)
}
