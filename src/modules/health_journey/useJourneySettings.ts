import { shallowRef } from 'vue'
import { Orvia } from '@/core/orvia'
import type { ClientFeatures } from '@/core/settings/records'

/** The client's own names for challenges and quizzes. Empty until they have loaded. */
export function useJourneySettings() {
  const settings = shallowRef<NonNullable<ClientFeatures['journey_settings']>>({})
  void Orvia.services.dynamicSettingsService.clientFeatures()
    .then(({ journey_settings }) => { settings.value = journey_settings ?? {} })
  return settings
}
