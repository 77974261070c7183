import { effectScope, nextTick, reactive } from 'vue'
import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { HighVolumeErrorCtrl } from './HighVolumeErrorCtrl'

const { rootScope } = Orvia
const services = {
  appStorage: { get: (_: string, fallback?: unknown) => fallback },
  deviceService: reactive({ isMobileApp: false }),
  modalService: { dismissTop: () => {} },
  throttle: { isEssentialApiFailing: () => Object.values(rootScope.statusOfEssentialAPIs).includes(503) },
} as unknown as Services
let opened: string | undefined
router.stateService.go = ((state: string) => { opened = state }) as never

test.each([
  ['the page that was left', { state: 'labs', params: {} }, 'labs'],
  ['the dashboard when there was none', undefined, 'dashboard'],
])('as soon as the essential APIs answer, the member is back on %s', async (_, previousState, expected) => {
  Object.assign(rootScope, { previousState, statusOfEssentialAPIs: {} })
  opened = undefined
  const scope = effectScope()
  scope.run(() => HighVolumeErrorCtrl(services))
  for (const [status, page] of [[503, undefined], [200, expected]] as const) {
    rootScope.statusOfEssentialAPIs.settings = status
    await nextTick()
    expect(opened).toBe(page)
  }
  scope.stop()
})
