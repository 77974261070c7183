/*
 * Runs the profile page's controller, and in places `privacySettings` alone, with mocked services.
 * Most tests are about timing: a change still on its way, a profile that arrives late, a page left
 * early. Where `answer` holds the resolve function of a promise, the test chooses the moment at
 * which the server replies.
 */
import { expect, test, vi } from 'vitest'
import { sectionPermissions } from '@/core/guard/sectionPermissions'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { runController } from '@/core/screens'
import '@/areas'
import '@/services'
import { kinfoldMembers } from '@/shared/commonUtils/member/kinfoldMembers'
import { privacySettings } from '../privacy_security/privacySettings'
import { ProfileCtrl } from './ProfileCtrl'

const {
  appStorage, commonUtils, dynamicSettingsService, kinfoldFactory, kinfoldService, notificationService, profileService, twoFactorAuthService,
} = Orvia.services
vi.spyOn(dynamicSettingsService, 'anonymousDynamicSettings').mockResolvedValue({})

test('an account that isn\'t shared any more is left, though none of its questions is answered', async () => {
  const refused = new ApiError(403, { status: 403, data: {}, config: { url: '', method: 'GET', params: {} } })
  vi.spyOn(profileService, 'getProfile').mockRejectedValue(refused)
  vi.spyOn(kinfoldService, 'getKinfoldSwitchChoices').mockRejectedValue(refused)
  const switchMember = vi.spyOn(kinfoldFactory, 'switchToKFOnSpecificState').mockResolvedValue(undefined)
  appStorage.set('user_info', { is_original_user: false })
  // `leaveAccount` takes the first stored member as the member's own account, here 'alma'. With
  // this list in place it doesn't need the switch choices, whose request is refused above.
  kinfoldMembers.set([{ username: 'alma' }, { username: 'eve' }] as never)
  runController(ProfileCtrl, { params: {} })
  await vi.waitFor(() => expect(switchMember).toHaveBeenCalledOnce())
  // `slice(1)` drops the first argument, the object with the loading flag, and compares the rest.
  expect(switchMember.mock.lastCall!.slice(1)).toEqual(['alma', 'isLoading', { name: 'kinfold', params: { tab: 'family' } }])
})

test('a profile that was asked for before a change doesn\'t bring the old choice back', async () => {
  // The same object is loaded first and delivered later, so the last line can see the new choice
  // being written into it.
  const older = { display_sensitive_data: true }
  let answer = (_: MemberProfile) => {}
  vi.spyOn(profileService, 'getProfile').mockReturnValue(new Promise((resolve) => { answer = resolve }))
  vi.spyOn(profileService, 'updateMemberPreferences').mockResolvedValue({})
  const privacy = privacySettings(Orvia.services)
  privacy.load(older)
  privacy.toggleDisplaySensitiveData(false)
  // Sending has to end while the profile is still pending. If the preference waited for the
  // profile, this would never come true.
  await vi.waitFor(() => expect(privacy.sensitiveData.saving.isSending).toBe(false))
  answer(older)
  await vi.waitFor(() => expect(older.display_sensitive_data).toBe(false))
})

test('a switch that was pressed on an earlier visit stands as it was left', async () => {
  const getProfile = vi.spyOn(profileService, 'getProfile').mockReset().mockResolvedValue({})
  let answer = () => {}
  vi.spyOn(profileService, 'updateMemberPreferences').mockReturnValue(new Promise<void>((resolve) => { answer = resolve }))
  // Pressed without a controller, like a switch on a page that has since been left. The `load` of
  // the page opened next waits for it through `allSent`.
  privacySettings(Orvia.services).toggleDisplaySensitiveData(true)
  runController(ProfileCtrl, { params: {} })
  // A timer fires only after the pending promise callbacks have run, so a profile request made too
  // early would have shown by now.
  await new Promise((later) => { setTimeout(later) })
  expect(getProfile).not.toHaveBeenCalled()
  answer()
  await vi.waitFor(() => expect(getProfile).toHaveBeenCalled())
})

test('a language that was chosen is spoken, though the member has left the settings meanwhile', async () => {
  appStorage.set('user_info', { is_original_user: true })
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({})
  let answer = () => {}
  vi.spyOn(profileService, 'setUserLanguage').mockReturnValue(new Promise<void>((resolve) => { answer = resolve }))
  const speak = vi.spyOn(commonUtils, 'changeLanguage').mockResolvedValue()
  const { scope, vm } = runController(ProfileCtrl, { params: {} })
  const changed = (vm as ProfileCtrl).changeLanguage()
  // Ends the controller's scope, as leaving the page does, while the change is still unanswered.
  scope.stop()
  answer()
  await changed
  // The language toggles between two, so starting from 'en' the new one is 'es'.
  expect(speak).toHaveBeenCalledWith('es')
})

test('what can\'t be read takes none of the other settings away', async () => {
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({})
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({ display_share_data_with_client_toggle: true })
  vi.spyOn(notificationService, 'getNotificationSettings').mockResolvedValue([])
  vi.spyOn(twoFactorAuthService, 'get2FAStatus').mockRejectedValue(new Error('lost'))
  vi.spyOn(kinfoldService, 'getKinfoldSectionPermissions').mockReturnValue(sectionPermissions({}, true))
  kinfoldService.setHasNotificationSectionAccess(true)
  // Age 40 is above the limit of 12 in `ProfileCtrl`. For a child the status would not be
  // requested, and the rejected call above would have no effect.
  appStorage.set('user_info', { is_original_user: true, age: 40 })
  const { vm } = runController(ProfileCtrl, { params: {} })
  const settings = vm as ProfileCtrl
  await vi.waitFor(() => expect(settings.page.error).toBeDefined())
  // Each part is stored by its own callback, so these two are kept although the combined promise
  // rejects.
  expect([settings.settings?.display_share_data_with_client_toggle, settings.categories]).toEqual([true, []])
})
