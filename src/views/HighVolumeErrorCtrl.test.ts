import { effectScope, nextTick, reactive } from 'vue'
import { expect, test } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { setOut } from '@/core/guard/wantedPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { HighVolumeErrorCtrl } from './HighVolumeErrorCtrl'

const { HIGH_VOLUME_REQUESTS_ERROR_PAGE } = OV_CONSTANTS.ROUTE_STATES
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
  ['back on the page that was left', { state: 'labs', params: {} }, 'labs'],
  ['on the dashboard when there was none', undefined, 'dashboard'],
  ['still on the way to another page', { state: 'labs', params: {} }, undefined, 'support'],
])('as soon as the essential APIs answer, the member is %s', async (_, previousState, expected, wanted = HIGH_VOLUME_REQUESTS_ERROR_PAGE) => {
  setOut(wanted, {})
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
