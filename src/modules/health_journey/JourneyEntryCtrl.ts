/*
 * Looks up the member's journey id and leads on to its detail screen. Without an id hasNoJourney
 * is set, and a failure of the lookup or of the returned move sets apiError.
 */
import { reactive } from 'vue'
import { leadOn } from '@/core/leadOn'
import type { Services } from '@/core/orvia'
import { whileHere } from '@/core/whileHere'
import { myJourneyId } from './myJourneyId'

/** Leads on to the member's own journey. */
export function JourneyEntryCtrl(_: Services) {
  const vm = reactive({ apiError: false, hasNoJourney: false })
  whileHere()(myJourneyId())
    .then((journeyId) => {
      vm.hasNoJourney = !journeyId
      if (journeyId) return leadOn('journey_detail', { journeyId })
    })
    .catch(() => { vm.apiError = true })
  return vm
}
