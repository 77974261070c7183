import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { leadOn } from './leadOn'
import { myJourneyId } from './myJourneyId'

/** A link names the challenge; the member's own copy of it has another id. */
export function ChallengeLinkCtrl({ journeysService }: Services, { params }: ScreenInputs) {
  const vm = reactive({ ajaxLoading: true, apiError: false })

  async function open() {
    const journeyId = await myJourneyId()
    const eligible = await journeysService.getEligibleMscId(params.challengeId as number).catch(() => undefined)
    vm.ajaxLoading = false
    await (eligible?.msc_id
      ? leadOn('challenge', 'challenge_details', { journeyId, challengeId: eligible.msc_id })
      : leadOn('challenge', 'journey_detail', { journeyId }))
  }
  open().catch(() => { vm.apiError = true })
  return vm
}
