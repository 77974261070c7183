import type { Section } from '@/core/guard/sectionPermissions'
import type { PageName } from '@/core/routes'
import type { Viewer } from './menuItem'
import { reads } from './sectionTests'

type Rights = Pick<Viewer, 'rights'>

/** In the order in which they are offered. A page opens with any one section of each of its lists. */
const PAGES: [state: PageName, ...needs: Section[][]][] = [
  // Where everybody starts.
  ['dashboard', ['journeys']],
  ['health_timeline', ['healthTimeline'], ['claims', 'encounter']],
  ['clinical_summary', ['clinicalSummaryPage']],
  ['labs', ['labs']],
  ['my_fitness', ['myFitness']],
  ['health_assessments', ['healthSurvey']],
  ['doctors_list', ['doctors']],
  ['talk_to_doctor', ['teladoc']],
  ['medications_pharmacies', ['medication']],
  ['pharmacies_list', ['pharmacies']],
  ['id_cards', ['digitalWallet']],
  ['plan_benefits', ['myPolicy']],
  ['upcoming_appointments_list', ['scheduling']],
]

/** Whether the page of an area has anything to show to somebody with these rights. */
export const isReadable = (state: string, viewer: Rights) => {
  const [, ...needs] = PAGES.find(([page]) => page === state) ?? []
  return needs.every((sections) => reads(viewer, ...sections))
}

const HEALTH_PAGES: PageName[] = ['clinical_summary', 'health_timeline', 'labs', 'my_fitness', 'health_assessments']

/** Where the health area begins for somebody with these rights. */
export const healthPageOf = (viewer: Rights) =>
  HEALTH_PAGES.find((page) => isReadable(page, viewer)) ?? 'doctors_list'

/** Medicines alone open the summary, too, but have a page of their own. */
const isStart = (state: string, viewer: Rights) =>
  isReadable(state, viewer) && (state !== 'clinical_summary' || reads(viewer, 'healthTimeline'))

/** Where somebody starts who acts for a member and may see only parts of the record. */
export const firstReadableArea = (rights: Viewer['rights']) =>
  PAGES.find(([state]) => isStart(state, { rights }))?.[0]
