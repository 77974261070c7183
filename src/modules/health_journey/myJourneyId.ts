import { Orvia } from '@/core/orvia'
import { after } from '@/core/timers'

/** Limits the wait for a new journey: after a reload no event says that it is ready. */
const LONGEST_WAIT = 10_000

/** Waits while the platform still creates a new member's journey. */
export const journeyDrawnUp = () => new Promise<void>((resolve) => {
  if (!Orvia.services.appStorage.get('loadingJourneys')) return resolve()
  const stopListening = Orvia.listen('loadingJourneys', (isLoading) => { if (!isLoading) goOn() })
  const stopWaiting = after(LONGEST_WAIT, goOn)
  function goOn() {
    stopListening()
    stopWaiting()
    resolve()
  }
})

export async function myJourneyId(): Promise<number | undefined> {
  const { appStorage, dynamicSettingsService } = Orvia.services
  await journeyDrawnUp()
  return appStorage.get<number>('my_health_journey_id')
    ?? (await dynamicSettingsService.memberDynamicSettings()).member_info?.health_journey_id
}
