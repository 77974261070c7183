/*
 * Checks how the doctors tabs and the `more` tab change with the edition, the provider search and
 * the symptom checker.
 */
import { afterEach, expect, test } from 'vitest'
import { Orvia } from '../orvia'
import { bottomTabs } from './bottom_tabs'
import { installEditionTabs, overrideDoctorsTabForProviderSearch } from './edition_tabs'

const { APP_PORTAL } = window.THEME_CONSTANTS
// Only the portal is put back. Tab lists that a test has replaced stay replaced for the next one.
afterEach(() => { window.THEME_CONSTANTS.APP_PORTAL = APP_PORTAL })

test('Brookhale gets its doctors tabs with provider search, and keeps them', () => {
  const usual = bottomTabs.DOCTORS_TAB
  // One condition alone must change nothing: first the search without Brookhale, then Brookhale
  // without the search.
  overrideDoctorsTabForProviderSearch(true)
  window.THEME_CONSTANTS.APP_PORTAL = 'bh_employee'
  overrideDoctorsTabForProviderSearch(false)
  expect(bottomTabs.DOCTORS_TAB).toBe(usual)
  overrideDoctorsTabForProviderSearch(true)
  overrideDoctorsTabForProviderSearch(false)
  expect(bottomTabs.DOCTORS_TAB.find(({ tab_id }) => tab_id === 'findDoctor')?.action_state).toBe('rezirire_search')
})

test('Velmont counts the way to "more" only from a facility, and finds care by hand without a symptom checker', () => {
  window.THEME_CONSTANTS.APP_PORTAL = 'velmont'
  installEditionTabs()
  const text = bottomTabs.MORE_OPTIONS[0]!.mixPanelText as (from: string) => string | undefined
  expect([text('facility_profile'), text('labs')])
    .toEqual(['Find Care - Facilities - Urgent Care - Location Profile - Clicked More navigation', undefined])

  const findsCareIn = (hasSymptomChecker?: boolean) => {
    Orvia.rootScope.hasSymptomChecker = hasSymptomChecker
    // Can be read right after the assignment only because the watcher in `installEditionTabs` runs
    // synchronously.
    return bottomTabs.DOCTORS_TAB[0]!.action_state
  }
  // The next member to sign in may have a symptom checker, so the tab follows every change.
  expect([undefined, false, true].map(findsCareIn)).toEqual(['search_care', 'rezirire_landing', 'search_care'])
})
