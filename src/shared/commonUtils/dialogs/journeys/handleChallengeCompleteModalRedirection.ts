import { router } from '@/core/router'
import type { MemberStageChallenge } from '@/modules/health_journey/journeysService'

/** Where a member who asked for the next challenge goes on: in the care need it belonged to, else in the journey. */
export function handleChallengeCompleteModalRedirection(
  { challenge_sub_class: careNeed }: Pick<MemberStageChallenge, 'challenge_sub_class'>, journeyId: number,
): void {
  const { stateService } = router
  if (!careNeed?.id) void stateService.go('journey_detail', { journeyId })
  else if (careNeed.completed_all_challenges) void stateService.go('clinical_summary')
  else void stateService.go('care_need_detail', { careNeedId: careNeed.id })
}
