/*
 * Tests the controller of the care search without a page: each test creates it in an effect scope
 * and looks at what reaches the services, the router or the filters. Where the order of answers
 * matters, a test holds on to the callback or resolver and releases it at the moment in question.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { useLanguage } from '@/core/texts/texts'
import { decodeParams } from '@/core/wayBack'
import type { ProviderFilters } from '@/modules/my_doctors/provider_filters/providerFilters'
import '@/areas'
import '@/services'
import { reziRireCtrl } from './reziRireCtrl'

// Requests through `fetch` that a test doesn't replace stay pending, so they neither reach a
// network nor fail in the middle of a test.
vi.stubGlobal('fetch', () => new Promise(() => {}))

test('whoever is looked up by name is found, even when they are free much later', async () => {
  const find = vi.spyOn(Orvia.services.doctorsService, 'doctorTypeAheadSearchNew').mockResolvedValue({ specialities: [], results: [] })
  const vm = effectScope().run(() => reziRireCtrl(Orvia.services, { params: {} }))!
  // An age of 0 is a real age and must get through, while the availability set here must not
  // appear in the request below.
  Object.assign(vm.filters, { availability: { name: 'Today', value: '2027-01-05' }, patientAge: 0, insurances: [{ id: 7 }] })
  Object.assign(vm.filters.location, { zipcode: '35203' })
  await vm.suggest('ort')
  expect(find).toHaveBeenCalledExactlyOnceWith({
    content: 'ort', distance: 25, zipcode: '35203', insurances: [7], show_excluded_specialities: false, patient_age: 0,
  })
})

test('care that can\'t wait is searched for as such, whether by its card, as a speciality or as a text', () => {
  const go = vi.spyOn(router.stateService, 'go').mockReturnValue(Promise.resolve() as never)
  const vm = effectScope().run(() => reziRireCtrl(Orvia.services, { params: {} }))!
  // The card is judged by its name, the suggestion by its label and the search by its text.
  // "Emergency care " shows that neither case nor a space at the end matters.
  vm.openCard({ name: 'Emergency Care', specialities: [3] })
  vm.select({ id: 3, label: 'Emergency Care', isSpeciality: true })
  vm.search('Emergency care ')
  vm.openCard({ name: 'Urgent Care', specialities: [2] })
  vm.openCard({ name: 'Primary Care', specialities: [1] })
  // `handOver()` without an argument judges the urgency by this text.
  vm.searchText = 'urgent care'
  vm.handOver()
  // The search travels to the results page as encoded `providerData`, so the flags can be read
  // only after decoding.
  const asked = go.mock.calls.map(([, params]) => decodeParams(params!.providerData))
  expect(asked.map(({ isEmergencyCare, isUrgentCare }) => isEmergencyCare ? 'emergency' : isUrgentCare ? 'urgent' : ''))
    .toEqual(['emergency', 'emergency', 'emergency', 'urgent', '', 'urgent'])
  // Later tests in this file would otherwise get the replaced router method.
  go.mockRestore()
})

test('where the device is stays known after the filters were cleared', async () => {
  const { accountsService, doctorsService, locationFactory, profileService, reziRireService } = Orvia.services
  const find = vi.spyOn(doctorsService, 'doctorTypeAheadSearchNew').mockResolvedValue({ specialities: [], results: [] })
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  vi.spyOn(reziRireService, 'getProviderInsurance').mockResolvedValue([])
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({})
  // Answers at once, but `findPlace()` awaits the profile and the search before it keeps the
  // position, hence the flush before the filters are cleared.
  vi.spyOn(locationFactory, 'getLocation').mockImplementation((found) => found({ coords: { latitude: 33.5, longitude: -86.8 } } as GeolocationPosition))
  const vm = effectScope().run(() => reziRireCtrl(Orvia.services, { params: {} }))!
  await flushPromises()
  vm.clearFilters()
  // `clearFilters()` has chosen the first kind of place, so the current location is chosen again.
  // `suggest()` then takes the point from the kept device position, not from the filters.
  vm.filters.location.locationSelect = OV_CONSTANTS.en.LOCATION_CHOICES.current_location
  await vm.suggest('ort')
  expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ latitude: 33.5, longitude: -86.8 }))
})

test.each(['on the page', 'in the dialog'])('what is chosen %s while the device is still being looked for stays', async (where) => {
  const { accountsService, commonUtils, locationFactory, modalService, profileService, reziRireService } = Orvia.services
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  vi.spyOn(reziRireService, 'getProviderInsurance').mockResolvedValue([])
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({})
  // Kept so that the test decides when the device is found: after the availability dialog has
  // opened and before a choice is made.
  let find: PositionCallback
  vi.spyOn(locationFactory, 'getLocation').mockImplementation((found) => { find = found })
  const today = { id: 0, name: 'Today', value: '2027-01-05' }
  let choose: (choice: object) => void
  vi.spyOn(commonUtils, 'openAvailabilityModal').mockReturnValue({ result: new Promise((resolve) => { choose = resolve }) } as never)
  const close = vi.fn()
  const open = vi.spyOn(modalService, 'open').mockReturnValue({ result: new Promise((resolve) => { close.mockImplementation(resolve) }) } as never)
  const vm = effectScope().run(() => reziRireCtrl(Orvia.services, { params: {} }))!
  await flushPromises()
  if (where === 'in the dialog') vm.openFilters()
  // In the dialog the filters are a copy, handed over in `resolve`. On the page they are the
  // controller's own, and `close()` below settles a result that nobody awaits.
  const { filters } = (open.mock.lastCall?.[0].resolve ?? vm) as { filters: ProviderFilters }
  filters.openAvailability()
  find!({ coords: { latitude: 33.5, longitude: -86.8 } } as GeolocationPosition)
  await flushPromises()
  choose!({ availabilityValue: today })
  await flushPromises()
  close(filters.write())
  await flushPromises()
  // Both must survive: the day chosen in the open dialog and the place that came in meanwhile.
  expect(vm.filters.write()).toMatchObject({
    availability: today, locationSelect: OV_CONSTANTS.en.LOCATION_CHOICES.current_location, latitude: 33.5, longitude: -86.8,
  })
})

test('who asks for insurers before they have come gets them all the same', async () => {
  const { commonUtils, reziRireService } = Orvia.services
  let answer: (list: object[]) => void
  vi.spyOn(reziRireService, 'getProviderInsurance').mockReturnValue(new Promise((resolve) => { answer = resolve as never }))
  const open = vi.spyOn(commonUtils, 'openInsuranceModal').mockReturnValue({ result: new Promise(() => {}) } as never)
  const vm = effectScope().run(() => reziRireCtrl(Orvia.services, { params: {} }))!
  await flushPromises()
  void vm.filters.openInsurances()
  answer!([{ id: 7 }])
  await flushPromises()
  // The modal must get the list itself, not the promise that the filters hold until the insurers
  // have come.
  expect(open).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ insurances: [{ id: 7 }] }))
})

test('the emergency banner, which shows once, is left for the page that some members are led on to', () => {
  const { rootScope, services } = Orvia
  rootScope.showEmergencyBanner = true
  services.appStorage.set('showEmergencyBanner', true)
  effectScope().run(() => reziRireCtrl(services, { params: {} }))
  // The controller is only created here: had that used up the stored flag, the next page would no
  // longer find it.
  expect(services.appStorage.get('showEmergencyBanner')).toBe(true)
})

test('kinds of care keep their cards where the platform names them in Spanish', async () => {
  await useLanguage('es')
  vi.spyOn(Orvia.services.symptomCheckerService, 'getCareOptions').mockResolvedValue([
    { name: 'Atención de emergencia', priority: 2, specialities: [3] }, { name: 'Atención de urgencia', priority: 1, specialities: [2] },
    { name: 'Otra', priority: 3, specialities: [9] },
  ])
  const vm = effectScope().run(() => reziRireCtrl(Orvia.services, { params: {} }))!
  await flushPromises()
  // By priority, urgent care (1) comes before emergency care (2), though the answer has them the
  // other way round. "Otra" fits no card and is left out.
  expect(vm.cards.map(({ name, specialities }) => [name, ...specialities])).toEqual([['Urgent Care', 2], ['Emergency Care', 3]])
  await useLanguage('en')
})
