/*
 * Plays a sign-in screen that is closed while the phone's fingerprint prompt is open, and a second
 * one that takes over the prompt's answer. Fake timers step through the pause before the prompt,
 * and promises that stay pending hold the prompt and the login at the wanted moment.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import { LoginCtrl } from '../LoginCtrl'

vi.stubGlobal('fetch', () => new Promise(() => {}))

test('a finger shown while a link opens sign-in anew signs in from there, once', async () => {
  vi.useFakeTimers()
  const { accountsService, deviceService, secureStorageService } = Orvia.services
  const ada = { username: 'ada@sample.test', token: 't' }
  let showFinger = (_: typeof ada) => {}
  vi.spyOn(deviceService, 'isMobileApp', 'get').mockReturnValue(true)
  vi.spyOn(secureStorageService, 'touchIdAvailable', 'get').mockResolvedValue(undefined)
  vi.spyOn(secureStorageService, 'getCredentials').mockResolvedValue(ada)
  const prompt = vi.spyOn(secureStorageService, 'checkToken').mockReturnValue(new Promise((shown) => { showFinger = shown }))
  const login = vi.spyOn(accountsService, 'login').mockReturnValue(new Promise(() => {}))
  const open = () => {
    const scope = effectScope()
    return { scope, vm: scope.run(() => LoginCtrl(Orvia.services, { params: {} }))! }
  }

  // After 500 ms the first screen has opened the prompt, which stays pending when its scope stops.
  const first = open()
  await vi.advanceTimersByTimeAsync(500)
  first.scope.stop()
  const { vm } = open()
  await vi.advanceTimersByTimeAsync(500)
  showFinger(ada)
  await vi.advanceTimersByTimeAsync(0)
  expect([prompt.mock.calls.length, login.mock.calls]).toEqual([1, [[{ username: 'ada@sample.test', touch_id: 't' }]]])
  // The login never settles, so the second screen is still loading.
  expect([first.vm.ajaxLoading, vm.ajaxLoading]).toEqual([false, true])
})
