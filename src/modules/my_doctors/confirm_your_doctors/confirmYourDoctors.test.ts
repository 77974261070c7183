import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { ConfirmYourDoctorsCtrl } from './ConfirmYourDoctorsCtrl'

const { confirmYourDoctorService, dynamicSettingsService } = Orvia.services

test('a person and a facility that share their ids are answered one by one', async () => {
  const one = { id: 1, member_provider_id: 400, provider_id: 7, provider_name: 'Elm' }
  vi.spyOn(confirmYourDoctorService, 'getDoctorsToConfirm').mockResolvedValue([{ ...one, is_facility: false }, { ...one, is_facility: true }])
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({} as never)
  const confirm = vi.spyOn(confirmYourDoctorService, 'confirmDoctors').mockReturnValue(new Promise(() => {}))
  const vm = effectScope().run(() => ConfirmYourDoctorsCtrl(Orvia.services, { params: { points: '50' } }))!
  await flushPromises()
  vm.answer(0, true)
  expect(vm.isComplete).toBe(false)
  vm.answer(1, false)
  vm.submit()
  expect(confirm).toHaveBeenCalledExactlyOnceWith({ member_physicians: { 400: true }, member_practices: { 400: false } })
})
