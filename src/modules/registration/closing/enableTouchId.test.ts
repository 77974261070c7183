/*
 * Makes the Touch ID setup fail and calls it twice, as a member would who presses the button
 * again.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import { useWizard } from '../wizard/useWizard'
import { enableTouchId } from './enableTouchId'

test('a fingerprint that can\'t be set up is told once, and holds nobody up', async () => {
  const { deviceService, loginFactory, secureStorageService } = Orvia.services
  // Without a mobile app the function returns true at once and never reaches the failing call.
  vi.spyOn(deviceService, 'isMobileApp', 'get').mockReturnValue(true)
  vi.spyOn(deviceService, 'ready', 'get').mockResolvedValue({} as never)
  vi.spyOn(secureStorageService, 'setTouchSignUpCredentials').mockRejectedValue(new Error('offline'))
  const tell = vi.spyOn(loginFactory, 'handleFailureResponse').mockReturnValue()
  const wizard = Object.assign(useWizard({}), { isTouchIdEnabled: true })
  // The calls run in order: the first clears `isTouchIdEnabled` and fails, the second finds it
  // cleared and returns true.
  expect([await enableTouchId(wizard), await enableTouchId(wizard)]).toEqual([false, true])
  expect(tell).toHaveBeenCalledOnce()
})
