import type { Section } from '@/modules/kinfold/sectionPermissions'
import type { Viewer } from './menuItem'
import { reads } from './sectionTests'

/** In the order in which they are offered. A page opens with any one section of each of its lists. */
const PAGES: [state: string, ...needs: Section[][]][] = [
  // Where everybody starts.
  ['dashboard', ['journeys']],
  ['health_timeline', ['healthTimeline'], ['claims', 'encounter']],
  ['doctors_list', ['doctors']],
  ['talk_to_doctor', ['teladoc']],
  ['medications_pharmacies', ['medication']],
  ['pharmacies_list', ['pharmacies']],
  ['id_cards', ['digitalWallet']],
  ['plan_benefits', ['myPolicy']],
  ['clinical_summary', ['clinicalSummaryPage']],
  ['labs', ['labs']],
  ['my_fitness', ['myFitness']],
  ['health_assessments', ['healthSurvey']],
]

/** Where somebody starts who acts for a member and may see only parts of the record. */
export const firstReadableArea = (rights: Viewer['rights']) =>
  PAGES.find(([, ...needs]) => needs.every((sections) => reads({ rights }, ...sections)))?.[0]
