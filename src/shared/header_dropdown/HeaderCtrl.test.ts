import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import '@/services'
import { Orvia } from '@/core/orvia'
import { registerStates, router } from '@/core/router'
import { HeaderCtrl } from './HeaderCtrl'
import { memberRelation } from './memberRelation'

const { services } = Orvia
Orvia.service('kinfoldFactory', () => ({}) as never)

test('the account shows from the next page on, when it has changed and when it couldn\'t be read before', async () => {
  registerStates([{ name: 'labs', url: '/labs/' }, { name: 'support', url: '/support/' }])
  services.appStorage.set('auth_token', 'a')
  services.appStorage.set('user_info', { uuid: 'ada' })
  vi.spyOn(services.kinfoldService, 'getKinfoldSwitchChoices').mockResolvedValue([])
  const getProfile = vi.spyOn(services.accountsService, 'getProfile').mockRejectedValueOnce(new Error())
  const vm = HeaderCtrl(services)
  await flushPromises()

  for (const [page, plan_name] of [['labs', 'Choice'], ['support', 'Basic']] as const) {
    getProfile.mockResolvedValue({ plan_name })
    await router.stateService.go(page)
    await flushPromises()
    expect(vm.profileData).toMatchObject({ plan_name })
  }
})

test.each([['self', 'Your Account'], [null, 'Your Account'], ['Mother', 'Your mother']])(
  'the header shows an account whose relation is %s', (relationship, text) => { expect(memberRelation(relationship)).toBe(text) })
