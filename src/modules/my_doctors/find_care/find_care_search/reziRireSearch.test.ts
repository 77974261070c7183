import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { decodeParams } from '@/core/wayBack'
import '@/areas'
import '@/services'
import { reziRireSearchCtrl } from './reziRireSearchCtrl'

test('guests say when the patient was born, even where the client’s features come after the page', () => {
  const { rootScope, services } = Orvia
  services.appStorage.set('is_guest_session', true)
  vi.spyOn(services.dynamicSettingsService, 'clientFeatures').mockResolvedValue({})
  const scope = effectScope()
  const vm = scope.run(() => reziRireSearchCtrl(services))!
  expect(vm.needsDateOfBirth).toBe(false)
  rootScope.SCHEDULING_FOR_OTHER = true
  expect(vm.needsDateOfBirth).toBe(true)
  scope.stop()
})

test('members without a place of their own search around their client\'s, as far as the client says', async () => {
  const { appStorage, dynamicSettingsService, locationFactory, profileService } = Orvia.services
  appStorage.remove('is_guest_session')
  vi.spyOn(locationFactory, 'getLocation').mockImplementation((_, refuse) => refuse?.({ code: 1 }))
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({})
  const provider_search = {
    client_specifications: { default_distance: 25 }, default_search_location: { enable_zipcode: true, distance: 10, arguments: { zipcode: '35203' } },
  }
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({ provider_search, care_provider_settings: null } as never)
  const scope = effectScope()
  const vm = scope.run(() => reziRireSearchCtrl(Orvia.services))!
  await flushPromises()
  expect(vm.form).toMatchObject({ zipcode: '35203', distance: { id: 10 } })
  scope.stop()
})

test('emergency care is found near the place that was chosen; where a client names no kinds of care, the search stays', async () => {
  const { accountsService, commonUtils, dynamicSettingsService } = Orvia.services
  const go = vi.spyOn(router.stateService, 'go').mockReturnValue(Promise.resolve() as never)
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({ care_provider_settings: {}, general_settings: { enable_find_care_search: true } } as never)
  const place = { locationSelect: { id: 1 }, zipcode: '35222', distance: { id: 10, display_text: '10 miles' } }
  vi.spyOn(commonUtils, 'openLocationFilterModal').mockReturnValue({ result: Promise.resolve(place) } as never)
  const scope = effectScope()
  const vm = scope.run(() => reziRireSearchCtrl(Orvia.services))!
  await flushPromises()
  expect([vm.settings.data?.hasSearch, go.mock.calls]).toEqual([true, []])
  await vm.choosePlace()
  await flushPromises()
  vm.openTile({ id: 'emergency-care' } as never)
  expect(decodeParams(go.mock.lastCall![1]!.providerData)).toMatchObject({ isEmergencyCare: true, ...place })
  scope.stop()
})
