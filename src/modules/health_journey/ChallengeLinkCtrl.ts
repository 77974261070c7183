import { reactive } from 'vue'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { myJourneyId } from './myJourneyId'

/** A link names the challenge; the member's own copy of it has another id. */
export function ChallengeLinkCtrl({ journeysService }: Services, { params }: ScreenInputs) {
  const vm = reactive({ apiError: false, hasNoJourney: false })
  const newest = latest()

  async function open() {
    const journeyId = await newest(myJourneyId())
    vm.hasNoJourney = !journeyId
    if (!journeyId) return
    const eligible = await newest(journeysService.getEligibleMscId(params.challengeId as number).catch(() => undefined))
    await (eligible?.msc_id
      ? leadOn('challenge_details', { journeyId, challengeId: eligible.msc_id })
      : leadOn('journey_detail', { journeyId }))
  }
  open().catch(() => { vm.apiError = true })
  return vm
}
