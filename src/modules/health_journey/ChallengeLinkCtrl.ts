import { reactive } from 'vue'
import { leadOn } from '@/core/leadOn'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { whileHere } from '@/core/whileHere'
import { myJourneyId } from './myJourneyId'

/** Opens a challenge from a link. Links have the id that all members share, so look up the member's own copy. */
export function ChallengeLinkCtrl({ journeysService }: Services, { params }: ScreenInputs) {
  const vm = reactive({ apiError: false, hasNoJourney: false })
  const here = whileHere()

  async function open() {
    const journeyId = await here(myJourneyId())
    vm.hasNoJourney = !journeyId
    if (!journeyId) return
    const eligible = await here(journeysService.getEligibleMscId(params.challengeId as number).catch(() => undefined))
    await (eligible?.msc_id
      ? leadOn('challenge_details', { journeyId, challengeId: eligible.msc_id })
      : leadOn('journey_detail', { journeyId }))
  }
  open().catch(() => { vm.apiError = true })
  return vm
}
