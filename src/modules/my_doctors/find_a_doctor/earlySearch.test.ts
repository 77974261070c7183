import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import '@/areas'
import '@/services'
import { FindADoctorCtrl } from './FindADoctorCtrl'

vi.stubGlobal('fetch', () => new Promise(() => {}))

test('what is searched for while the page is still starting is found, and stays in the box', async () => {
  const { accountsService, commonUtils, doctorsService, dynamicSettingsService, profileService } = Orvia.services
  router.globals.current = { name: 'find_a_doctor' }
  let arrive!: (features: object) => void
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockReturnValue(new Promise((resolve) => { arrive = resolve }))
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({})
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({ address_line_1: '1 Elm Street', city: 'Mobile', state: 'AL', zipcode: '36602' })
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  vi.spyOn(doctorsService, 'getSpecialties').mockResolvedValue(undefined)
  const find = vi.spyOn(doctorsService, 'doctorSearch').mockResolvedValue({ count: 0, results: [] } as never)
  const providerData = commonUtils.encodeParams({ search: 'Brandt' })
  const vm = effectScope().run(() => FindADoctorCtrl(Orvia.services, { params: { providerData } }))!
  await flushPromises()
  vm.searchText = 'Ortiz'
  void vm.submit('Ortiz')
  arrive({})
  await vi.waitFor(() => expect(find).toHaveBeenLastCalledWith(expect.objectContaining({ search: 'Ortiz' })))
  expect(vm.searchText).toBe('Ortiz')
})
