import { Orvia } from '@/core/orvia'

/** The member's journey: kept for the session, else asked of the settings. */
export async function myJourneyId(): Promise<number | undefined> {
  const { appStorage, dynamicSettingsService } = Orvia.services
  return appStorage.get<number>('my_health_journey_id')
    ?? (await dynamicSettingsService.memberDynamicSettings()).member_info?.health_journey_id
}
