import { expect, test, vi } from 'vitest'
import '@/services'
import { Orvia } from '@/core/orvia'
import { registerStates, router } from '@/core/router'
import { runController } from '@/core/screens'
import { encodeWayBack } from '@/core/wayBack'
import { CareNeedsDetailCtrl } from './CareNeedsDetailCtrl'

vi.stubGlobal('fetch', () => new Promise(() => {}))

test('whoever picks a vaccine that has a page of its own, back from adding a provider, gets to that page', async () => {
  Orvia.service('journeysService', () => ({ getCareNeedChallenges: async () => ({}) }) as never)
  const { rootScope, services } = Orvia
  registerStates([{ name: 'care_need_detail', url: '/care-needs/:careNeedId/?params' }, { name: 'tracker', url: '/tracker/' }])
  router.urlService.listen()
  rootScope.kinfoldSectionPermissions = { careNeeds: { read: true, all: true } } as never
  await router.stateService.go('care_need_detail', { careNeedId: 1, params: encodeWayBack({ fromTo: 'immunization' }) })
  const open = vi.spyOn(services.modalService, 'open').mockImplementation(() => {
    // Like the real form, this one changes the address when it closes.
    const result = Promise.resolve('immunization').finally(() => { location.hash = '/tracker/' })
    return { result, close() {}, dismiss() {} } as never
  })
  const { scope } = runController(CareNeedsDetailCtrl, { params: router.globals.params })
  await vi.waitFor(() => expect(open).toHaveBeenCalled())
  await vi.waitFor(() => expect(router.globals.current.name).toBe('tracker'))
  scope.stop()
})
