import { expect, test } from 'vitest'
import { areaOf } from './areaOf'

// State names that also contain a word of another area.
test.each([
  ['claim_reward', 'area-journey'], ['claims_financials', 'area-money'], ['member_care_plan_detail', 'area-health'],
  ['plan_detail', 'area-money'], ['medical_documents', 'area-health'], ['medication_details', 'area-medicines'],
  ['provide_portal_credential', 'area-care'], ['programs_resource_category_list', 'area-journey'],
  ['health_calendar_months', 'area-me'], ['dashboard', 'area-me'], [undefined, 'area-me'],
])('%s has the colour of %s', (state, area) => { expect(areaOf(state)).toBe(area) })
