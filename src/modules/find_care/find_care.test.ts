/*
 * Covers the services and dialogs around finding care: search configuration, registration, event
 * names, cached insurances, locating the device, sorting, vaccinations and reserved urgent care.
 * The tests use the real registered services and replace single methods by spies where an answer
 * has to be controlled. Fetch is stubbed for the whole file and notes each address in asked, which
 * is cleared before each test, so counts start at 0.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/core/native/locationFactory'
import { Orvia } from '@/core/orvia'
import '@/services'
import '@/shared/commonUtils/later'
import '../covid_vaccine/covidVaccineUtils'
import '@/modules/my_doctors/find_a_doctor/commonFilterUtils'
import '@/modules/my_doctors/appointments/appointmentsService'
import '@/modules/my_doctors/find_a_doctor/reziRireService'
import { reziRireNowCtrl } from '@/modules/my_doctors/find_care/find_care_now/reziRireNowCtrl'
import { urgentCareEvent } from './modals/urgent_care/scheduleUrgentCareAppointmentModalCtrl'
import { openReserved } from './scheduling/openBooked'
import './schedulingService'

const { services } = Orvia
const asked = vi.fn<(address: string) => void>()
// Answers with an empty JSON list, so no request leaves the test, and what matters is the address
// asked for.
vi.stubGlobal('fetch', async (address: string) => {
  asked(address)
  return new Response('[]')
})
beforeEach(() => { asked.mockClear() })

test('the second search engine is in use at once, whether or not it answers', async () => {
  // The query is made to fail, to show that getConfig resolves all the same.
  const query = vi.spyOn(services.$apolloClient, 'query').mockRejectedValue(new Error('down'))
  const report = vi.spyOn(services.commonUtils, 'captureException').mockReturnValue(undefined)
  expect(await services.providerSearchService.getConfig()).toEqual({ data: null })
  // Without the feature flag the second search engine isn't even asked.
  expect(query).not.toHaveBeenCalled()

  vi.spyOn(services.$featureFlags, 'fetchedFeatureFlags', 'get').mockReturnValue({ useProviderSearchService: true })
  expect(await services.providerSearchService.getConfig()).toEqual({ data: {} })
  // The failure is reported after getConfig has already resolved, so the test has to wait for it.
  await vi.waitFor(() => expect(report).toHaveBeenCalled())
})

test.each([
  [{}, 'someone_else=0'],
  [{ bookingForOthers: true, appointment_id: 4 }, 'appointment_id=4&someone_else=1'],
])('a registration of %o asks for %s', async (options, query) => {
  await services.schedulingService.registerAppointmentMember({ payload: {} as never, ...options })
  // The pattern is anchored at both ends, so a further parameter in the query would fail the test.
  // Without options, someone_else is still sent, as 0.
  expect(asked.mock.lastCall![0]).toMatch(new RegExp(`\\?${query}$`))
})

test.each([
  ['Clicked Confirm', 'Clicked Confirm'],
  ['Clicked Back', ''],
  ['Who is this visit for?', 'Find Care - Book An Appointment - Who is this visit for?'],
  ['Who is this visit for? - Clicked Myself', 'Who is this visit for? - Clicked Myself'],
  ['Selected Sex assigned at birth', 'Find Care - Book An Appointment - Step 3 - Selected Sex assigned at Birth'],
  ['Can this number receive text messages? - Clicked No',
    'Search Results or Care Provider Profile - Step 3 of 3 booking - Clicked Can this number receive text messages? - No'],
])('urgent care reports "%s" as "%s"', (event, name) => {
  // The 3 is the step that appears in some of the names, and the last argument is a prefix that
  // the first row, for example, does without. Going back gives an empty name.
  expect(urgentCareEvent(event, 3, 'Find Care - ')).toBe(name)
})

test('insurances are kept for each provider, and fetched anew without the cache', async () => {
  // Taken off the service on purpose of use without it: the calls below work without a this.
  const { getProviderInsurance } = services.reziRireService
  const ask = [() => getProviderInsurance({}, true), () => getProviderInsurance({}, true),
    () => getProviderInsurance({ physician_id: 7 }, true), () => getProviderInsurance()]
  const counts = []
  for (const one of ask) {
    await one()
    await flushPromises()
    counts.push(asked.mock.calls.length)
  }
  // The first call asks the server, the second is answered from the cache, another provider needs
  // its own request, and the call without the cache flag asks again.
  expect(counts).toEqual([1, 1, 2, 3])
})

test('a ZIP code that is being typed stays when the device is found', async () => {
  // Holds the callback that the controller hands to getLocation, so that the test decides when the
  // device is found.
  let locate = (_: GeolocationPosition) => {}
  vi.spyOn(services.locationFactory, 'getLocation').mockImplementation((found) => { locate = found })
  // The scope gives the controller's reactive effects an owner, as there is no component here.
  const vm = effectScope().run(() => reziRireNowCtrl(services))!
  const first = vm.place
  vm.typeZipCode()
  locate({ coords: { latitude: 33.5, longitude: -86.8 } } as GeolocationPosition)
  await flushPromises()
  // The device counts as located, but the place is still the one from before typing.
  expect([vm.isLocated, vm.place]).toEqual([true, first])
})

test('sort choices are numbered, and there is none for anything else', () => {
  expect(services.commonFilterUtils.getSortingChoice('availability'))
    .toEqual({ id: 2, label: 'Next available', name: 'Next available', value: 'availability' })
  expect(services.commonFilterUtils.getSortingChoice('price')).toBeUndefined()
})

// The general switch has to be on in each case. A named step also needs its own switch, and
// missing settings mean no.
test.each([
  [{ all: true, provider_list: true }, 'provider_list', true],
  [{ all: true }, undefined, true],
  [{ all: true }, 'provider_list', false],
  [{ all: false, provider_list: true }, 'provider_list', false],
  [undefined, undefined, false],
])('vaccinations with the settings %o for the step %s: %s', async (settings, step, enabled) => {
  // Without settings the answer has the shape of a failed request, which must count as disabled
  // rather than throw.
  vi.spyOn(services.dynamicSettingsService, 'refreshClientFeatures')
    .mockResolvedValue(settings ? { covid_vaccine_scheduling_settings: settings } : { status: 500 })
  expect(await services.covidVaccineUtils.isCovidVaccineEnabled(step)).toBe(enabled)
})

test.each([
  ['somebody else', false, true, 'complete-info-button'], ['the member', true, true, 'add-insurance-info'],
  ['a member whose cards are none of the helper’s business', true, false, undefined],
])('what is asked for once a spot at urgent care is reserved for %s', async (_, appointment_for_self, all, button) => {
  const { appointmentsService, commonUtils, modalService } = services
  // Read and full rights to the wallet are switched together, which separates the member's own
  // case from the helper's.
  Orvia.rootScope.kinfoldSectionPermissions = { digitalWallet: { read: all, all } } as never
  vi.spyOn(appointmentsService, 'getRegistrationData').mockResolvedValue({ registration_data: { language: 'ENG' } })
  // The spies outlive a single row, so they are reset. Otherwise the calls of an earlier row would
  // be counted too.
  const ask = vi.spyOn(commonUtils, 'genericInfoModal').mockReset().mockReturnValue({} as never)
  const succeed = vi.spyOn(modalService, 'open').mockReset().mockReturnValue({} as never)
  await openReserved({ id: 7, slot: '2027-01-05T14:00:00', appointment_for_self })
  // Exactly one of two things happens: a dialog asks for the missing information, recognised by
  // its first button, or the success dialog opens.
  expect([ask.mock.calls[0]?.[0].buttons?.[0]?.id, succeed.mock.calls.length]).toEqual([button, button ? 0 : 1])
})
