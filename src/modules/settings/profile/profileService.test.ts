import { beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { forgetMember } from '@/core/storage/forgetWithMember'
import '@/services'

const { appStorage, Divurodarez, profileService } = Orvia.services
let answers: ((profile: MemberProfile) => void)[] = []
const get = () => new Promise((resolve) => { answers.push(resolve) })
const later = () => new Promise((resolve) => { setTimeout(resolve) })

beforeEach(() => {
  answers = []
  vi.spyOn(Divurodarez, 'one').mockReturnValue({ inBackground: () => ({ get }), put: () => Promise.reject(new Error('lost')) } as never)
  profileService.clearProfileCache()
  appStorage.set('auth_token', 't')
})

test.each([
  ['after', [1, 0]], ['before', [0, 1]],
])('what was asked for before a change and comes %s the new profile brings nothing old back', async (_, order) => {
  const profiles = [{ client_slug: 'old' }, { client_slug: 'new' }]
  const [older, newer] = [profileService.getProfile(), profileService.refreshProfileCache()]
  for (const one of order) {
    answers[one]!(profiles[one]!)
    await later()
    expect(profileService.memberProfile?.client_slug).not.toBe('old')
  }
  expect(await older, 'whoever has waited for it').toBe(await newer)
  expect([profileService.memberProfile!.client_slug, Orvia.rootScope.clientSlug]).toEqual(['new', 'new'])
})

test('an answer for a member who has left is nobody\'s', async () => {
  const late = profileService.getProfile()
  forgetMember('sign-out')
  answers[0]!({ user: { date_of_birth: '1984-05-14' } })
  await late
  expect([profileService.memberProfile, localStorage.getItem('user_info')]).toEqual([null, null])
})

test.each([
  ['a change has failed, for only its answer may be lost', () => profileService.updateProfile({}).catch(() => {})],
  ['the app is in front again, for another tab may have changed it', () => document.dispatchEvent(new Event('visibilitychange'))],
])('the profile is read anew once %s', async (_, happens) => {
  void profileService.getProfile()
  answers[0]!({})
  await later()
  await happens()
  void profileService.getProfile()
  expect(answers).toHaveLength(2)
})

test.each([
  ['a member', true, {}, 1],
  ['a parent who may change the profile', false, { profileSettings: { all: true } }, 1],
  ['a helper who may only read', false, { profileSettings: { read: true } }, 0],
])('the language that %s chooses is told to the platform or not', async (_, is_original_user, rights, calls) => {
  appStorage.set('user_info', { is_original_user })
  Orvia.rootScope.kinfoldSectionPermissions = rights as never
  const put = vi.fn(async () => {})
  vi.mocked(Divurodarez.one).mockReturnValue({ put } as never)
  await profileService.setUserLanguage('es')
  expect(put).toHaveBeenCalledTimes(calls)
})
