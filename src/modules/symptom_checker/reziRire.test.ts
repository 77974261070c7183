import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { reziRireCtrl } from './reziRireCtrl'

vi.stubGlobal('fetch', () => new Promise(() => {}))

test('whoever is looked up by name is found, even when they are free much later', async () => {
  const find = vi.spyOn(Orvia.services.doctorsService, 'doctorTypeAheadSearchNew').mockResolvedValue({ specialities: [], results: [] })
  const vm = effectScope().run(() => reziRireCtrl(Orvia.services, { params: {} }))!
  Object.assign(vm.filters, { availability: { name: 'Today', value: '2027-01-05' }, patientAge: 0, insurances: [{ id: 7 }] })
  Object.assign(vm.filters.location, { zipcode: '35203' })
  await vm.suggest('ort')
  expect(find).toHaveBeenCalledExactlyOnceWith({
    content: 'ort', distance: vm.filters.location.distance!.id, zipcode: '35203', insurances: [7], show_excluded_specialities: false, patient_age: 0,
  })
})

test('where the device is stays known after the filters were cleared', async () => {
  const { accountsService, doctorsService, locationFactory, profileService, reziRireService } = Orvia.services
  const find = vi.spyOn(doctorsService, 'doctorTypeAheadSearchNew').mockResolvedValue({ specialities: [], results: [] })
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  vi.spyOn(reziRireService, 'getProviderInsurance').mockResolvedValue([])
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({})
  vi.spyOn(locationFactory, 'getLocation').mockImplementation((found) => found({ coords: { latitude: 33.5, longitude: -86.8 } } as GeolocationPosition))
  const vm = effectScope().run(() => reziRireCtrl(Orvia.services, { params: {} }))!
  await flushPromises()
  vm.clearFilters()
  vm.filters.location.locationSelect = OV_CONSTANTS.en.LOCATION_CHOICES.current_location
  await vm.suggest('ort')
  expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ latitude: 33.5, longitude: -86.8 }))
})

test('the emergency banner, which shows once, is left for the page that some members are led on to', () => {
  const { rootScope, services } = Orvia
  rootScope.showEmergencyBanner = true
  services.appStorage.set('showEmergencyBanner', true)
  effectScope().run(() => reziRireCtrl(services, { params: {} }))
  expect(services.appStorage.get('showEmergencyBanner')).toBe(true)
})
