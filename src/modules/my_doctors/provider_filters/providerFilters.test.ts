/*
 * Checks `providerFilters` without any component: a test passes the inputs and a search, acts on
 * the returned filters, and looks at what `write` or `reset` gives back or at which analytics
 * events were tracked. Most cases guard choices against getting lost when lists are missing, empty
 * or answered by another source. The specialities, the stored member and the edition are global
 * state, which tests set before they build the filters, because the filters read much of it at
 * that moment.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import moment from '@/core/texts/moment'
import '@/areas'
import '@/services'
import { providerFilters } from './providerFilters'

/**
 * The least that the filters need. `usesService` is left out on purpose, since it decides most
 * branches and each test has to choose it.
 */
const none = { choices: {}, insurances: [], states: [], filterList: {}, radiusChoices: [], locationChoices: [], isMyProviders: false }
const { APP_PORTAL } = window.THEME_CONSTANTS
// One test below switches the edition to Velmont. Without this, the tests after it would see other
// event names and other defaults.
afterEach(() => { window.THEME_CONSTANTS.APP_PORTAL = APP_PORTAL })

// With no results, "Cardiology" isn't offered and is kept by its name alone. In the second row it
// is found among the known specialities, while "Sleep Medicine" is kept by name. The last two rows
// go by id, and in the last one the name must stay a string rather than become a list.
test.each([
  ['nobody was found', { specialityNames: [] }, { specialityName: ['Cardiology'] }],
  ['the platform has answered in place of the service', {}, { specialityName: ['Cardiology', 'Sleep Medicine'] }],
  ['no speciality has parts', { usesService: false }, { specialities: [4] }],
  ['it is what the search box names', { usesService: false }, { specialities: [4], specialityName: 'Cardiology' }],
])('a chosen speciality stays chosen when the filters are applied unchanged, though %s', (_, inputs, form) => {
  Orvia.services.doctorsService.specialities = [{ id: 4, name: 'Cardiology', sub_specialities: null }]
  expect(providerFilters({ ...none, usesService: true, ...inputs }, form).write()).toMatchObject(form)
})

test('what was chosen stays chosen when the choices could not be loaded', () => {
  Orvia.services.doctorsService.specialities = null
  const form = { gender: ['F'], in_person_or_virtual: [2], programs: [3], specialities: [4], specialityName: ['Cardiology'] }
  // With neither choices nor specialities, `write` leaves these fields out of its own part, so
  // those of the search come through. Writing the empty selections instead would delete them.
  expect(providerFilters({ ...none, choices: undefined, usesService: false }, form).write()).toMatchObject(form)
})

test.each([true, false])('a speciality that the search box names can be taken out; with the service: %s', (usesService) => {
  Orvia.services.doctorsService.specialities = [{ id: 4, name: 'Cardiology' }]
  const filters = providerFilters({ ...none, usesService }, { specialities: [4], specialityName: 'Cardiology' })
  // An empty selection differs in length from the one speciality chosen before, so `write` no
  // longer treats it as the kind of care and empties both fields.
  filters.selected.specialities = []
  expect(filters.write()).toMatchObject({ specialities: [], specialityName: [] })
})

test.each([
  { isUrgentCare: true, specialityName: 'Urgent Care' },
  { isAdultVaccine: true },
])('cleared filters leave the kind of care that is searched for: %o', (form) => {
  Orvia.services.doctorsService.specialities = []
  expect(providerFilters({ ...none, usesService: true }, { ...form, gender: ['F'] }).reset()).toMatchObject(form)
})

test('a city keeps its state where the states couldn’t be loaded', () => {
  const locationSelect = { id: 2, display_text: 'City and State' }
  const form = { locationSelect, city: 'Mobile', state: { value: 'AL', displayText: 'Alabama' } }
  // The state isn't in the empty list of states, so the one in the search is used as it is.
  expect(providerFilters({ ...none, usesService: true, locationChoices: [locationSelect] }, form).write()).toMatchObject(form)
})

test.each([[false, 42], [true, undefined]])('whoever confirms that the visit is for themselves is searched for with their age; not among their own: %s', async (isForAnyAge, patientAge) => {
  const { appStorage, commonUtils } = Orvia.services
  // The date is reckoned from today, so the expected age of 42 stays right whenever the test runs.
  appStorage.set('user_info', { date_of_birth: moment().subtract(42, 'years').format('YYYY-MM-DD') })
  // Links from the search for care name the member without a date of birth.
  vi.spyOn(commonUtils, 'openVisitForModal').mockReturnValue({ result: Promise.resolve({ userData: { id: 'ada' }, dateOfBirth: '' }) } as never)
  const filters = providerFilters({ ...none, usesService: true, isForAnyAge }, { patientAge: 42 })
  filters.openVisitFor()
  // `openVisitFor` returns nothing to wait for, as the choice is stored once the dialog's promise
  // has settled.
  await vi.waitFor(() => expect(filters.write()).toMatchObject({ visit_for: { userData: { id: 'ada' } }, patientAge }))
})

const ada = { visit_for: { userData: { id: 'ada', display_text: 'Ada Fenwick' } }, patientAge: 42 }
const child = { visit_for: { userData: { id: 'someone_else', display_text: 'Someone else' }, dateOfBirth: '2018-05-05' }, patientAge: 8 }
// The columns are `usesService`, the search before, what must be left of it, and `isForAnyAge`. In
// the third row the child replaces the member, whom a reset would otherwise put in. `toEqual`
// ignores undefined fields, so `{}` means neither a person nor an age.
test.each([
  ['with the service, for the member', true, ada, ada], ['with the platform, whose form doesn’t show the member’s age', false, ada, {}],
  ['for a child', true, child, child], ['nor do they leave a child where nobody can say that it is for one', false, child, {}],
  ['among the member\'s own providers, whatever their age', true, ada, { visit_for: ada.visit_for }, true],
])('cleared filters leave whom care is searched for: %s', (_, usesService, form, left, isForAnyAge = false) => {
  window.THEME_CONSTANTS.APP_PORTAL = 'velmont'
  Orvia.rootScope.SCHEDULING_FOR_OTHER = true
  Orvia.services.appStorage.set('user_info', { uuid: 'ada', first_name: 'Ada', last_name: 'Fenwick', age: 42 })
  const { patientAge, visit_for } = providerFilters({ ...none, usesService, isForAnyAge }, form).reset()
  expect({ patientAge, visit_for }).toEqual(left)
})

// The rejected dialog leaves the selection empty. The platform's own form reports this as "Clear",
// while with the service the name is empty.
test.each([
  [false, { id: 'F' }, 'Providers - Filter my results - Gender - Clicked Female'],
  [false, undefined, 'Providers - Filter my results - Gender - Clicked Clear'],
  [true, undefined, ''],
])('what is chosen is told as the list of genders closes; with the service: %s', async (usesService, chosen, event) => {
  const { mixPanelService, modalService } = Orvia.services
  const track = vi.spyOn(mixPanelService, 'trackEvent').mockReturnValue()
  vi.spyOn(modalService, 'open').mockReturnValue({ result: chosen ? Promise.resolve(chosen) : Promise.reject(new Error()) } as never)
  providerFilters({ ...none, usesService }, {}).openList('gender')
  await vi.waitFor(() => expect(track).toHaveBeenLastCalledWith(event))
})

test.each([
  [{}, ['Availability - Clicked Back']],
  [{ isUrgentCare: true }, ['Providers - Filter my results - Availability - Clicked Back', 'Availability - Clicked on Back']],
])('the way from one filter back to all of them is told: %o', async (form, told) => {
  const { mixPanelService, modalService } = Orvia.services
  const track = vi.spyOn(mixPanelService, 'trackEvent').mockReturnValue()
  vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.reject('cancel') } as never)
  providerFilters({ ...none, usesService: true }, form).openAvailability()
  // Opening the dialog is tracked as well, so the list of events may hold more than those expected
  // here.
  await vi.waitFor(() => expect(track.mock.calls.map(([event]) => event)).toEqual(expect.arrayContaining(told)))
})

test('a filter in use shows, though the client has it switched off', () => {
  const { filterList } = providerFilters({ ...none, usesService: false, filterList: { covid_testing_location: false } }, { covid_testing_location: true })
  // The whole object is compared, so this also shows that filters which aren't in use add no
  // entries.
  expect(filterList).toEqual({ covid_testing_location: true })
})
