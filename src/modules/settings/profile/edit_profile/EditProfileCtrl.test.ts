import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { runController } from '@/core/screens'
import '@/areas'
import '@/services'
import { EditProfileCtrl } from './EditProfileCtrl'

const { accountsService, appStorage, commonUtils, dynamicSettingsService, kinfoldService, profileService } = Orvia.services

test('an address that was stored with capitals is still the member\'s own', async () => {
  const profile = { email: 'ada@sample.test', age: 42 }
  appStorage.set('user_info', { email: 'Ada@Sample.test' })
  Orvia.rootScope.kinfoldSectionPermissions = { profileSettings: { all: true, read: true } } as never
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({})
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  vi.spyOn(accountsService, 'getGenderChoices').mockResolvedValue([])
  vi.spyOn(kinfoldService, 'getAgeOfConsent').mockResolvedValue(13)
  vi.spyOn(kinfoldService, 'refreshKinfoldSwitchChoices').mockResolvedValue([])
  vi.spyOn(profileService, 'prePopulateProfile').mockResolvedValue(profile)
  const save = vi.spyOn(profileService, 'updateProfile').mockResolvedValue(profile)
  vi.spyOn(profileService, 'refreshProfileCache').mockResolvedValue({} as never)
  const check = vi.spyOn(profileService, 'validateEmail').mockRejectedValue(new Error('This email is taken.'))
  const notice = vi.spyOn(commonUtils, 'genericInfoModal').mockReturnValue()

  const { vm } = runController(EditProfileCtrl, { params: {} }) as { vm: ReturnType<typeof EditProfileCtrl> }
  await vi.waitFor(() => expect(vm.page?.data).toBeTruthy())
  await vm.updateProfile()
  expect(save).toHaveBeenCalledOnce()
  expect([check.mock.calls, notice.mock.calls]).toEqual([[], []])
})
