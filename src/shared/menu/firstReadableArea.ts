import { pageOpens } from '@/core/guard/pathOpens'
import type { PageName } from '@/core/routes'
import type { Viewer } from './menuItem'
import { reads } from './sectionRights'

const HEALTH_PAGES: PageName[] = ['clinical_summary', 'health_timeline', 'labs', 'my_fitness', 'health_assessments']

/** The first health page that these rights open. */
export const healthPageOf = ({ rights }: Pick<Viewer, 'rights'>) =>
  HEALTH_PAGES.find((page) => pageOpens(page, {}, rights)) ?? 'doctors_list'

/** First pages for helpers without the right to journeys, in order of preference. */
const STARTS: PageName[] = [
  'health_timeline', 'clinical_summary', 'labs', 'my_fitness', 'health_assessments', 'doctors_list', 'talk_to_doctor',
  'medications_pharmacies', 'pharmacies_list', 'id_cards', 'plan_benefits', 'upcoming_appointments_list',
]

/** The first page for a helper who sees only parts of the record. */
export function firstReadableArea(rights: Viewer['rights']): PageName | undefined {
  if (reads({ rights }, 'journeys')) return 'dashboard'
  // The right to medicines alone also opens the summary, but medicines have a page of their own, so skip the summary.
  return STARTS.find((page) => pageOpens(page, {}, rights) && (page !== 'clinical_summary' || reads({ rights }, 'healthTimeline')))
}
