import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { myJourneyId } from './myJourneyId'

/** The address of "my journey", whichever that is. */
export function JourneyEntryCtrl(_: Services) {
  const vm = reactive({ apiError: false })
  myJourneyId().then(
    (journeyId) => router.stateService.go('journey_detail', { journeyId }), () => { vm.apiError = true })
  return vm
}
