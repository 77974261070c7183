import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { LifeWorksCtrl } from './LifeWorksCtrl'

const go = vi.spyOn(router.stateService, 'go').mockReturnValue(undefined as never)
const services = {
  appStorage: { get: () => undefined }, mixPanelService: { trackEvent() {} }, profileService: { refreshProfileCache: async () => {} },
} as unknown as Services

test.each([
  ['back from the partner, a page that was kept leads to the introduction', true, false, 1],
  ['the page itself waits for the partner', false, false, 0],
  ['whoever has left it stays where they are', true, true, 0],
])('%s', (_, persisted, hasLeft, times) => {
  go.mockClear()
  const page = effectScope()
  page.run(() => LifeWorksCtrl(services, { params: {} }))
  if (hasLeft) page.stop()
  dispatchEvent(Object.assign(new Event('pageshow'), { persisted }))
  page.stop()
  expect(go.mock.calls.filter(([name]) => name === 'lifeworks')).toHaveLength(times)
})
