/*
 * Checks that `quickLogin` offers biometrics on a phone that has them only while the member acts
 * for themselves.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import { quickLogin } from './quickLogin'

test.each([[true, 'themselves'], [false, 'a relative']])('the fingerprint is on offer (%s) to whoever acts for %s', async (isOriginal) => {
  const { emailStoreService, kinfoldService, secureStorageService } = Orvia.services
  vi.spyOn(secureStorageService, 'touchIdAvailable', 'get').mockReturnValue(Promise.resolve())
  vi.spyOn(secureStorageService, 'getCredentials').mockRejectedValue('')
  vi.spyOn(emailStoreService, 'getEmail').mockResolvedValue('')
  vi.spyOn(kinfoldService, 'isOriginalUser').mockReturnValue(isOriginal)
  const vm = quickLogin(Orvia.services)
  // `hasBiometrics` is set after the credentials have been read, several promises later. Without
  // this wait it would still be false in both cases.
  await flushPromises()
  expect(vm.hasBiometrics).toBe(isOriginal)
})
