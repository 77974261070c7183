import { expect, test, vi } from 'vitest'
import { Orvia } from '../orvia'
import { openAddress } from './openAddress'

test.each([[true, 'a new window'], [false, 'this one']])('what somebody has just pressed for (%s) opens in %s', async (isActive) => {
  Orvia.service('deviceService', () => ({ isMobileApp: false }) as never)
  vi.stubGlobal('navigator', { userActivation: { isActive } })
  const inWindow = vi.spyOn(window, 'open').mockReturnValue(null)
  const here = vi.spyOn(location, 'assign').mockReturnValue()
  expect(openAddress('https://a.test/')).toBe(true)
  await vi.waitFor(() => expect([inWindow.mock.calls.length, here.mock.calls.length]).toEqual(isActive ? [1, 0] : [0, 1]))
  vi.restoreAllMocks()
})
