import { Orvia } from '@/core/orvia'
import { after } from '@/core/timers'

/** A page that was loaded anew meanwhile never hears of the end. */
const LONGEST_WAIT = 10_000

/** The journey of a new member is drawn up while they go on; what needs it waits so long. */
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

/** The member's journey: kept for the session, else asked of the settings. */
export async function myJourneyId(): Promise<number | undefined> {
  const { appStorage, dynamicSettingsService } = Orvia.services
  await journeyDrawnUp()
  return appStorage.get<number>('my_health_journey_id')
    ?? (await dynamicSettingsService.memberDynamicSettings()).member_info?.health_journey_id
}
