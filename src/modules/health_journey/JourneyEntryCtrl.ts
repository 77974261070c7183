import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import { leadOn } from './leadOn'
import { myJourneyId } from './myJourneyId'

/** The address of "my journey", whichever that is. */
export function JourneyEntryCtrl(_: Services) {
  const vm = reactive({ apiError: false })
  myJourneyId()
    .then((journeyId) => leadOn('journeys', 'journey_detail', { journeyId }))
    .catch(() => { vm.apiError = true })
  return vm
}
