import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { forgetMember } from '@/core/storage/forgetWithMember'
import '@/services'

const { cacheService, profileService } = Orvia.services

test('an answer that comes late doesn\'t bring back what has changed since', async () => {
  const answers: ((profile: MemberProfile) => void)[] = []
  vi.spyOn(cacheService, 'cacheApiCall').mockImplementation(() => new Promise((resolve) => { answers.push(resolve as never) }))
  const [before, after] = [profileService.getProfile(), profileService.refreshProfileCache()]
  answers[1]!({ client_slug: 'new' })
  await after
  answers[0]!({ client_slug: 'old' })
  await before
  expect([profileService.memberProfile!.client_slug, Orvia.rootScope.clientSlug]).toEqual(['new', 'new'])

  const late = profileService.getProfile()
  forgetMember('sign-out')
  answers[2]!({ user: { date_of_birth: '1984-05-14' } })
  await late
  expect([profileService.memberProfile, localStorage.getItem('user_info')]).toEqual([null, null])
})
