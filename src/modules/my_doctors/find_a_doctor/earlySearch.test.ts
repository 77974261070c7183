/*
 * Checks what the controller of the doctor search sends out when settings, profile, position and
 * filters reach it in different orders. The tests run FindADoctorCtrl in an effect scope with
 * mocked services, wait until it has settled and mostly compare the last call of the shared find
 * spy. Route, root scope, app storage and spies live outside the tests, so what one test sets can
 * reach the next; some therefore put back what they changed. Requests go out asynchronously, which
 * is why expectations on them are wrapped in vi.waitFor.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { beginningOf } from '@/core/noteInAddress'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import '@/areas'
import '@/services'
import { FindADoctorCtrl } from './FindADoctorCtrl'

// A request that no spy answers stays pending for good, so it neither reaches the network nor
// fails in the middle of a test.
vi.stubGlobal('fetch', () => new Promise(() => {}))
const { APP_PORTAL } = window.THEME_CONSTANTS
// Several tests switch to 'velmont'; without this the edition would leak into those that expect
// the default.
afterEach(() => { window.THEME_CONSTANTS.APP_PORTAL = APP_PORTAL })

const { accountsService, commonUtils, doctorsService, dynamicSettingsService, modalService, profileService } = Orvia.services
router.globals.current = { name: 'find_a_doctor' }
vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({})
vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
vi.spyOn(doctorsService, 'getSpecialties').mockResolvedValue(undefined)
const find = vi.spyOn(doctorsService, 'doctorSearch').mockResolvedValue({ count: 0, results: [] } as never)

test('what is searched for while the page is still starting is found, and stays in the box', async () => {
  let arrive!: (features: object) => void
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockReturnValue(new Promise((resolve) => { arrive = resolve }))
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({ address_line_1: '1 Elm Street', city: 'Mobile', state: 'AL', zipcode: '36602' })
  const providerData = commonUtils.encodeParams({ search: 'Brandt' })
  const vm = effectScope().run(() => FindADoctorCtrl(Orvia.services, { params: { providerData } }))!
  // Lets the other answers come in while the client's features are still pending, so that 'Ortiz'
  // is typed before the start is over.
  await flushPromises()
  vm.searchText = 'Ortiz'
  void vm.submit('Ortiz')
  arrive({})
  await vi.waitFor(() => expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ search: 'Ortiz' })))
  expect(vm.searchText).toBe('Ortiz')
})

test('nobody is asked for an address while it is unknown whether the client names a place instead', async () => {
  const default_search_location = { enable_zipcode: true, arguments: { zipcode: '35203' } }
  // The failure comes as a resolved value with a status, not as a rejection, so the controller has
  // to recognise it by its content.
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({ status: 503 })
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({})
  const ask = vi.spyOn(modalService, 'open')
  const vm = effectScope().run(() => FindADoctorCtrl(Orvia.services, { params: {} }))!
  await vi.waitFor(() => expect(vm.results.error).toBeTruthy())
  // Home is unknown because the profile is empty, yet no dialog opens: the client may still name a
  // default place.
  expect([vm.isHomeUnknown, ask.mock.calls.length]).toEqual([true, 0])
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({ provider_search: { default_search_location } } as never)
  // Asking for more after the error tries again with the features that now arrive, and the search
  // uses the client's zipcode 35203.
  void vm.results.more()
  await vi.waitFor(() => expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ zipcode: '35203' })))
})

test('a speciality among the filters hides nobody of the one that is searched for next', async () => {
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({ general_settings: { enable_find_care_search: true } } as never)
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({ address_line_1: '1 Elm Street', city: 'Mobile', state: 'AL', zipcode: '36602' })
  const vm = effectScope().run(() => FindADoctorCtrl(Orvia.services, { params: {} }))!
  await vi.waitFor(() => expect(vm.results.isComplete).toBe(true))
  // Of these filters the speciality has to go with the next search, while gender 'F' must survive
  // it.
  vm.applyFilters({ ...vm.form, specialities: [5], specialityName: ['Dermatology'], gender: ['F'] })
  await vi.waitFor(() => expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ speciality: [5] })))
  void vm.submit('Cardiology')
  await vi.waitFor(() => expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ search: 'Cardiology', gender: 'F' })))
  // objectContaining can't show that a key is missing, so the last call is checked on its own.
  expect(find.mock.lastCall![0]).not.toHaveProperty('speciality')
})

// Columns are the name in the title, what the address asks for, the patient_age expected in the
// request and the id of the visitor. Age 0 guards against code that takes a baby's age for a
// missing one.
test.each([
  ['a child', { isUrgentCare: true, patientAge: 8 }, 8, undefined],
  ['a baby', { isUrgentCare: true, patientAge: 0 }, 0, undefined],
  ['the member', { isUrgentCare: true }, 42, 'ada'],
  ['whoever is in need', { isEmergencyCare: true }, undefined, undefined],
])('care is found and booked for %s, the nearest first', async (_, wanted, age, visitor) => {
  window.THEME_CONSTANTS.APP_PORTAL = 'velmont'
  Orvia.rootScope.SCHEDULING_FOR_OTHER = true
  // A birthday on 1 January has passed on whatever day the test runs, so the age is 42 all year.
  Orvia.services.appStorage.set('user_info', { uuid: 'ada', date_of_birth: `${new Date().getFullYear() - 42}-01-01` })
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({
    care_provider_settings: { urgent_care: { enabled: true }, emergency_care: { enabled: true } }, general_settings: { enable_find_care_search: true },
  } as never)
  const vm = effectScope().run(() => FindADoctorCtrl(Orvia.services, { params: { providerData: commonUtils.encodeParams(wanted) } }))!
  await vi.waitFor(() => expect(vm.results.isComplete).toBe(true))
  const { patient_age, sort } = find.mock.lastCall![0]
  expect([patient_age, sort, vm.form.visit_for?.userData?.id]).toEqual([age, 'distance', visitor])
  // The emergency row names no patient, so the steps below, which follow an age through further
  // searches, don't apply to it.
  if (age === undefined) return
  void vm.submit('Ortiz')
  await vi.waitFor(() => expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ search: 'Ortiz', patient_age: age })))
  expect(vm.form.visit_for?.userData?.id).toBe(visitor)
  // In an emergency only the age of somebody else counts.
  void vm.submit('Emergency care')
  await vi.waitFor(() => expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ search: 'Emergency care', sort: 'distance' })))
  // visitor is set in the member's row, where the age of 42 is left out; the children's rows
  // expect 8 and 0 to stay.
  expect(find.mock.lastCall![0].patient_age).toBe(visitor ? undefined : age)
  // The emergency doesn't affect the next search.
  void vm.submit('Tilley')
  await vi.waitFor(() => expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ search: 'Tilley', patient_age: age, sort: 'relevance' })))
  expect(vm.form.visit_for?.userData?.id).toBe(visitor)
})

test('after an emergency care is found again for the child who was named at first', async () => {
  window.THEME_CONSTANTS.APP_PORTAL = 'velmont'
  Orvia.rootScope.SCHEDULING_FOR_OTHER = true
  // The emergency comes with the child's data, though its search sends no age. The date of birth
  // must be kept for later, as the search for 'Ortiz' sends 8.
  const params = {
    providerData: commonUtils.encodeParams({ isEmergencyCare: true }),
    userData: commonUtils.encodeParams({ selectedUserId: 'someone_else', dateOfBirth: `${new Date().getFullYear() - 8}-01-01` }),
  }
  const vm = effectScope().run(() => FindADoctorCtrl(Orvia.services, { params }))!
  await vi.waitFor(() => expect(vm.results.isComplete).toBe(true))
  expect(find.mock.lastCall![0].patient_age).toBeUndefined()
  void vm.submit('Ortiz')
  await vi.waitFor(() => expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ search: 'Ortiz', patient_age: 8, sort: 'relevance' })))
})

test('other editions find children\'s doctors after urgent care, too', async () => {
  Orvia.rootScope.SCHEDULING_FOR_OTHER = true
  Orvia.services.appStorage.set('user_info', { uuid: 'ada', age: 42 })
  const providerData = commonUtils.encodeParams({ isUrgentCare: true, search: 'urgent care' })
  const vm = effectScope().run(() => FindADoctorCtrl(Orvia.services, { params: { providerData } }))!
  await vi.waitFor(() => expect(vm.results.isComplete).toBe(true))
  void vm.submit('pediatrics')
  await vi.waitFor(() => expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ search: 'pediatrics' })))
  // The member's age of 42 is known here, and still it must not go along with 'pediatrics'.
  expect(find.mock.lastCall![0].patient_age).toBeUndefined()
})

// Columns are the route, its parameters and the expected age. The plain search sends the member's
// 42; the first two routes and the one with the successState 'add_medicine' send none.
test.each([
  ['doctors_list', {}, undefined], ['find_a_doctor_mrc_flow', {}, undefined], ['find_a_doctor', {}, 42],
  ['find_a_doctor', { params: commonUtils.encodeParams({ back: 'add_medicine', successState: 'add_medicine' }) }, undefined],
])('children\'s doctors are among those whom the member knows: %s %o', async (name, params, age) => {
  window.THEME_CONSTANTS.APP_PORTAL = 'velmont'
  Object.assign(Orvia.rootScope, { SCHEDULING_FOR_OTHER: true, kinfoldSectionPermissions: { doctors: { all: true } } })
  Orvia.services.appStorage.set('user_info', { uuid: 'ada', date_of_birth: `${new Date().getFullYear() - 42}-01-01` })
  Object.assign(router.globals, { current: { name }, params })
  const vm = effectScope().run(() => FindADoctorCtrl(Orvia.services, { params }))!
  await vi.waitFor(() => expect(vm.results.isComplete).toBe(true))
  expect([find.mock.lastCall![0].patient_age, vm.form.visit_for?.userData?.id]).toEqual([age, 'ada'])
  Object.assign(router.globals, { current: { name: 'find_a_doctor' }, params: {} })
})

test('after COVID-19 testing everybody is found again', async () => {
  const providerData = commonUtils.encodeParams({ covid_testing_location: true, search: 'Bayside' })
  const vm = effectScope().run(() => FindADoctorCtrl(Orvia.services, { params: { providerData } }))!
  // Used after the start and after the repeated search. The calls are cleared in between,
  // otherwise the first one would satisfy the second check.
  const findsTests = () => vi.waitFor(() => expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ covid_testing_location: true })))
  await findsTests()
  // Repeating the search keeps the filter for testing.
  find.mockClear()
  void vm.submit('Bayside')
  await findsTests()
  void vm.submit('Ortiz')
  await vi.waitFor(() => expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ search: 'Ortiz' })))
  expect(find.mock.lastCall![0]).not.toHaveProperty('covid_testing_location')
})

test('whoever reloads the page on the way still stands at its beginning, and a search doesn\'t', async () => {
  const locate = vi.spyOn(Orvia.services.locationFactory, 'getLocation')
  const noted = () => beginningOf('find_a_doctor')!.providerData
  // Starts the page at a position and returns the latitude noted afterwards, not the one that was
  // searched with.
  async function open(latitude: number, providerData?: unknown) {
    locate.mockImplementation((found) => found({ coords: { latitude, longitude: -86.8 } } as never))
    const vm = effectScope().run(() => FindADoctorCtrl(Orvia.services, { params: { providerData } }))!
    await vi.waitFor(() => expect(vm.results.isComplete).toBe(true))
    return commonUtils.decodeParams(noted()).latitude
  }
  // The calls run one after another, so noted() in the second reads what the first left. Starting
  // without data notes 33.5, starting from the note renews it to 33.6, and starting with a search
  // at 33.7 leaves 33.6 in place.
  expect([await open(33.5), await open(33.6, noted()), await open(33.7, commonUtils.encodeParams({ search: 'Ortiz' }))]).toEqual([33.5, 33.6, 33.6])
  locate.mockRestore()
})

test('the list of a place goes with its page, and lies over no visit that was booked from it', async () => {
  // Both doctors have the same coordinates, so they come to one place, whose list is then opened
  // as a dialog.
  const at = (id: number) => ({ is_practice: false, location_list: [{ latitude: 33.5, longitude: -86.8 }], result_object: { id, user: { full_name: 'Lena Ortiz' } } })
  find.mockResolvedValueOnce({ count: 2, results: [at(7), at(8)] } as never)
  const page = effectScope()
  const vm = page.run(() => FindADoctorCtrl(Orvia.services, { params: { providerData: commonUtils.encodeParams({ search: 'Ortiz' }) } }))!
  await vi.waitFor(() => expect(vm.places).toHaveLength(1))
  const dismiss = vi.fn()
  // Just the next dialog is replaced, and its dismiss is a spy that shows when the list is closed.
  vi.spyOn(modalService, 'open').mockReturnValueOnce({ dismiss } as never)
  vm.choosePlace(vm.places[0]!.id)
  expect(dismiss).not.toHaveBeenCalled()
  page.stop()
  expect(dismiss).toHaveBeenCalledOnce()
})

// Either flag alone is enough to bar the member from adding an address: all is the right to
// profileSettings, is_profile_editable the client's setting. In both rows the other one is true.
test.each([
  ['the client keeps the profile', true, false], ['a helper may not change it', false, true],
])('who can\'t add an address is asked for a place, since %s', async (_, all, is_profile_editable) => {
  Orvia.rootScope.kinfoldSectionPermissions = { profileSettings: { all } } as never
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({})
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({ client_info: { is_profile_editable } })
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({})
  // The dialog answers at once with a zipcode; finding 35222 in the request shows that the choice
  // was used.
  const ask = vi.spyOn(commonUtils, 'openLocationFilterModal').mockReturnValue({ result: Promise.resolve({ locationSelect: { id: 1 }, zipcode: '35222' }) } as never)
  const vm = effectScope().run(() => FindADoctorCtrl(Orvia.services, { params: {} }))!
  await vi.waitFor(() => expect(vm.results.isComplete).toBe(true))
  expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ zipcode: '35222' }))
  ask.mockRestore()
})

test('the platform searches where nobody else knows a place, or people from anywhere would count as near', async () => {
  const { $featureFlags, googleMapsService, providerSearchService } = Orvia.services
  const flags = vi.spyOn($featureFlags, 'fetchedFeatureFlags', 'get').mockReturnValue({ useProviderSearchService: true })
  const ask = vi.spyOn(providerSearchService, 'getProviders').mockResolvedValue({ data: {} })
  // With undefined the zipcode can't be turned into coordinates, the case in which the service
  // isn't asked unless facilities are recommended.
  const locate = vi.spyOn(googleMapsService, 'geocode').mockResolvedValue(undefined)
  const search = async (recommendedFacilityIds?: string[]) => {
    const providerData = commonUtils.encodeParams({ search: 'Ortiz', locationSelect: { id: 1 }, zipcode: '35299', recommendedFacilityIds })
    const vm = effectScope().run(() => FindADoctorCtrl(Orvia.services, { params: { providerData } }))!
    await vi.waitFor(() => expect(vm.results.isComplete).toBe(true))
    // Counts the service's calls since the spy was made, so the figures add up: 0, then 1, then 2.
    return ask.mock.calls.length
  }
  expect(await search()).toBe(0)
  expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ zipcode: '35299', search: 'Ortiz' }))
  expect(await search(['BHM38'])).toBe(1)
  locate.mockResolvedValue({ latitude: 33.5, longitude: -86.8 })
  expect(await search()).toBe(2)
  // Otherwise the feature flag would stay on for later tests.
  for (const mock of [flags, ask, locate]) mock.mockRestore()
})

test('who is similar to a provider of the member’s own shows with the practice, which the second search doesn’t tell', async () => {
  const { $featureFlags, providerSearchService } = Orvia.services
  vi.spyOn($featureFlags, 'fetchedFeatureFlags', 'get').mockReturnValue({ useProviderSearchService: true })
  // On this route the platform is asked although the flag for the service is on; the expected 0
  // calls of getProviders prove it.
  router.globals.current = { name: 'add_doctor_suggestion' }
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({})
  const ask = vi.spyOn(providerSearchService, 'getProviders')
  // The last name differs in one letter from the 'Ortis' searched for, so this is a similar name
  // and not an exact hit.
  find.mockResolvedValue({
    count: 1, results: [{ is_practice: false, nearest_address: { practice_name: 'Elm Street Clinic' }, result_object: { id: 7, npi: '1000000007', user: { full_name: 'Lena Ortiz' } } }],
  } as never)
  const providerData = commonUtils.encodeParams({ locationSelect: { id: 1 }, zipcode: '35205', doctor_facility_choice: 'doctor', first_name: 'Lena', last_name: 'Ortis' })
  const vm = effectScope().run(() => FindADoctorCtrl(Orvia.services, { params: { providerData } }))!
  await vi.waitFor(() => expect(vm.results.rows).toHaveLength(1))
  expect([vm.hasCards, vm.shown[0]!.platform?.nearest_address?.practice_name, ask.mock.calls.length]).toEqual([false, 'Elm Street Clinic', 0])
})
