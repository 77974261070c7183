import { pageOpens } from '@/core/guard/pathOpens'
import type { PageName } from '@/core/routes'
import type { Viewer } from './menuItem'
import { reads } from './sectionRights'

const HEALTH_PAGES: PageName[] = ['clinical_summary', 'health_timeline', 'labs', 'my_fitness', 'health_assessments']

/** Where the health area begins for somebody with these rights. */
export const healthPageOf = ({ rights }: Pick<Viewer, 'rights'>) =>
  HEALTH_PAGES.find((page) => pageOpens(page, {}, rights)) ?? 'doctors_list'

/** In the order in which they are offered. */
const STARTS: PageName[] = [
  'health_timeline', 'clinical_summary', 'labs', 'my_fitness', 'health_assessments', 'doctors_list', 'talk_to_doctor',
  'medications_pharmacies', 'pharmacies_list', 'id_cards', 'plan_benefits', 'upcoming_appointments_list',
]

/** Where somebody starts who acts for a member and may see only parts of the record. */
export function firstReadableArea(rights: Viewer['rights']): PageName | undefined {
  // With journeys it is where everybody starts.
  if (reads({ rights }, 'journeys')) return 'dashboard'
  // Medicines alone open the summary, too, but have a page of their own.
  return STARTS.find((page) => pageOpens(page, {}, rights) && (page !== 'clinical_summary' || reads({ rights }, 'healthTimeline')))
}
