import { Orvia } from './orvia'
import type { Badge } from './rest/rewards'

/** What others use of areas that a build may lack. */
interface AreaServices {
  achievementService: { checkBadgeEligibility(body: { badge_ids: number[] }): Promise<{ newly_unlocked_badges?: Badge[] }> }
  iOSHealthService: { updateAppleHealthData(): void }
  npsService: { getEligibleEvent(params: { events: string[] }): Promise<{ eligible_event_list?: unknown }> }
  npsUtils: {
    getQuestionnaireAndTriggerNpsModal(events: string[]): Promise<boolean>
    npsAndAppRatingOnDashboard(): Promise<void>
  }
}

export const areaService = <Name extends keyof AreaServices>(name: Name): AreaServices[Name] | undefined =>
  name in Orvia.services ? (Orvia.services as unknown as AreaServices)[name] : undefined
