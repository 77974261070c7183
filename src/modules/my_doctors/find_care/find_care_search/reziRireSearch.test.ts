import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { reziRireSearchCtrl } from './reziRireSearchCtrl'

test('guests say when the patient was born, even where the client’s features come after the page', () => {
  const { rootScope, services } = Orvia
  services.appStorage.set('is_guest_session', true)
  vi.spyOn(services.dynamicSettingsService, 'clientFeatures').mockResolvedValue({})
  const scope = effectScope()
  const vm = scope.run(() => reziRireSearchCtrl(services))!
  expect(vm.needsDateOfBirth).toBe(false)
  rootScope.SCHEDULING_FOR_OTHER = true
  expect(vm.needsDateOfBirth).toBe(true)
  scope.stop()
})
