/*
 * Checks that minorAccountAccessCtrl looks at its link again when saving the password is refused.
 * The page opens with a good link, the platform then answers 400, and the page has to show the
 * link as used up.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { runController } from '@/core/screens'
import '@/services'
import '@/modules/kinfold/minor_access/minorAccountAccessService'
import { minorAccountAccessCtrl } from './minorAccountAccessCtrl'

test('a link that was used since the page was opened asks for no other password', async () => {
  const { minorAccountAccessService } = Orvia.services
  const refusal = new ApiError(400, { status: 400, data: {}, config: { url: '', method: 'POST', params: {} } })
  // The first check succeeds and every later one is refused, as if the link had been used in
  // between.
  vi.spyOn(minorAccountAccessService, 'verifyUserToken').mockResolvedValueOnce({}).mockRejectedValue(refusal)
  vi.spyOn(minorAccountAccessService, 'setPassword').mockRejectedValue(refusal)
  const { scope, vm } = runController(minorAccountAccessCtrl, { params: { uid: '7', token: 'ok', page: 'take-access' } })
  const page = vm as minorAccountAccessCtrl
  await vi.waitFor(() => expect(page.link?.data?.isGood).toBe(true))

  Object.assign(page, { newPassword: 'Str0ng!pass', confirmPassword: 'Str0ng!pass', isCommonPassword: false })
  await page.submitData()
  // submitData doesn't wait for the second check, so the test has to.
  await vi.waitFor(() => expect(page.link?.data?.isGood).toBe(false))
  scope.stop()
})
