/*
 * Runs the controller against the app's registered services, with the requests replaced by spies.
 * The first test looks at the body that is sent, the second at the route that follows. Both flush
 * pending promises after creating the controller, because `answer` and `submit` read the loaded
 * list.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import '@/areas'
import '@/services'
import { ConfirmYourDoctorsCtrl } from './ConfirmYourDoctorsCtrl'

const { confirmYourDoctorService, dynamicSettingsService } = Orvia.services

// Both entries have `member_provider_id` 400, so answers kept by that id would overwrite each
// other. Kept by position, 0 is true and 1 is false, and each lands in its own map.
test('a person and a facility that share their ids are answered one by one', async () => {
  const one = { id: 1, member_provider_id: 400, provider_id: 7, provider_name: 'Elm' }
  vi.spyOn(confirmYourDoctorService, 'getDoctorsToConfirm').mockResolvedValue([{ ...one, is_facility: false }, { ...one, is_facility: true }])
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({} as never)
  // This promise stays pending, so the test ends at the request and no navigation follows.
  const confirm = vi.spyOn(confirmYourDoctorService, 'confirmDoctors').mockReturnValue(new Promise(() => {}))
  const vm = effectScope().run(() => ConfirmYourDoctorsCtrl(Orvia.services, { params: { points: '50' } }))!
  await flushPromises()
  vm.answer(0, true)
  expect(vm.isComplete).toBe(false)
  vm.answer(1, false)
  vm.submit()
  await flushPromises()
  expect(confirm).toHaveBeenCalledExactlyOnceWith({ member_physicians: { 400: true }, member_practices: { 400: false } })
})

test('only who is known to have done nothing before is told of a first to-do', async () => {
  const go = vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
  vi.spyOn(confirmYourDoctorService, 'getDoctorsToConfirm').mockResolvedValue([{ provider_id: 7 } as never])
  vi.spyOn(confirmYourDoctorService, 'confirmDoctors').mockResolvedValue(undefined)
  // The first request for settings fails in each case below, so the outcome depends on the refresh
  // alone.
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockRejectedValue(new Error('Not now'))
  const again = vi.spyOn(dynamicSettingsService, 'refreshMemberDynamicSettingsCache')
  // Goes through the screen once and returns the route name of the latest navigation.
  const lead = async () => {
    const vm = effectScope().run(() => ConfirmYourDoctorsCtrl(Orvia.services, { params: { points: '50' } }))!
    await flushPromises()
    vm.answer(0, true)
    vm.submit()
    await flushPromises()
    return go.mock.lastCall![0]
  }
  again.mockResolvedValue({ member_info: { is_first_onboarding_todo_completed: true } })
  expect(await lead()).toBe('todo_page')
  again.mockResolvedValue({ member_info: {} })
  expect(await lead()).toBe('nice_work')
  // Now both sources fail. Unknown settings must not bring up the screen for a first to-do.
  again.mockRejectedValue(new Error('Not now'))
  expect(await lead()).toBe('todo_page')
})
