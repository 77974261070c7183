import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { runController } from '@/core/screens'
import '@/areas'
import '@/services'
import type { FormField } from '@/shared/forms/useForm'
import { EditProfileCtrl } from './EditProfileCtrl'

const { accountsService, appStorage, commonUtils, dynamicSettingsService, kinfoldService, profileService } = Orvia.services
const profile = { email: 'ada@sample.test', age: 42 }
const save = vi.spyOn(profileService, 'updateProfile')

beforeEach(() => {
  appStorage.set('user_info', { email: 'Ada@Sample.test' })
  Orvia.rootScope.kinfoldSectionPermissions = { profileSettings: { all: true, read: true } } as never
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({})
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  vi.spyOn(accountsService, 'getGenderChoices').mockResolvedValue([])
  vi.spyOn(kinfoldService, 'getAgeOfConsent').mockResolvedValue(13)
  vi.spyOn(kinfoldService, 'refreshKinfoldSwitchChoices').mockResolvedValue([])
  vi.spyOn(profileService, 'prePopulateProfile').mockResolvedValue({ ...profile })
  vi.spyOn(profileService, 'refreshProfileCache').mockResolvedValue({} as never)
  save.mockReset().mockResolvedValue(profile)
})

async function open() {
  const { vm } = runController(EditProfileCtrl, { params: {} }) as { vm: ReturnType<typeof EditProfileCtrl> }
  await vi.waitFor(() => expect(vm.page?.data).toBeTruthy())
  return vm
}

test('an address that was stored with capitals is still the member\'s own', async () => {
  const check = vi.spyOn(profileService, 'validateEmail').mockRejectedValue(new Error('This email is taken.'))
  const notice = vi.spyOn(commonUtils, 'genericInfoModal').mockReturnValue()
  const vm = await open()
  await vm.updateProfile()
  expect(save).toHaveBeenCalledOnce()
  expect([check.mock.calls, notice.mock.calls]).toEqual([[], []])
})

test('an address that the save was refused for is still told when its field is left', async () => {
  vi.spyOn(profileService, 'validateEmail').mockResolvedValue(undefined)
  const data = { email: ['This address can\'t be used.'] }
  save.mockRejectedValue(new ApiError(400, { status: 400, data: { data }, config: { url: '', method: 'PUT', params: {} } }))
  const vm = await open()
  const field = reactive({ name: 'email', errors: [], refusal: '' }) as unknown as FormField
  vm.form.join(field)
  vm.formData!.email = 'new@sample.test'
  await vm.updateProfile()
  await vm.validateEmail()
  expect(field.refusal).toBe(data.email[0])
})

test.each([
  ['phone', '+12025550164', '+12025550164', '+12025550199', '2025550199'],
  ['email', 'Ada@Sample.test', 'ada@sample.test', 'adele@sample.test', 'adele@sample.test'],
])('%s: what its field only writes in another way doesn\'t replace what was saved elsewhere', async (name, known, shown, newest, sent) => {
  const read = vi.mocked(profileService.prePopulateProfile).mockResolvedValue({ ...profile, first_name: 'Ada', [name]: known })
  const vm = await open()
  Object.assign(vm.formData!, { first_name: 'Adele', [name]: shown })
  read.mockResolvedValue({ ...profile, first_name: 'Ada', [name]: newest })
  await vm.updateProfile()
  expect(save).toHaveBeenCalledWith(expect.objectContaining({ first_name: 'Adele', [name]: sent }))
})
