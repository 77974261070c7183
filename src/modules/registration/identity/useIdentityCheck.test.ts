/*
 * Runs the identity check against mocked services, to test when a code is given up and how a
 * failed lookup is reported.
 */
import { expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import '@/services'
import { useIdentityCheck } from './useIdentityCheck'

// Wrong codes use up the three allowed tries, while an expired one is dropped at the first answer.
test.each([
  ['three wrong codes', 'WRONG', 3], ['an expired one', OV_CONSTANTS.MASTERCARD.EXPIRED_OTP, 1],
])('after %s a new code can be sent', async (_, responseMessage, times) => {
  const { profileService } = Orvia.services
  vi.spyOn(profileService, 'sendSMSRequestConfirmPhone').mockResolvedValue({ otpId: '7' })
  vi.spyOn(profileService, 'verifySmsOtp').mockResolvedValue({ responseCode: 'FAILURE', responseMessage })
  const check = useIdentityCheck({})
  await check.requestSMSConfirmPhone()
  for (let time = 1; time <= times; time++) {
    // Before each try the code must still be there, which proves that it isn't dropped early.
    expect(check.otpId).toBe('7')
    await check.confirmOneTimePasscode()
  }
  // The old code is gone, and the person sees a request for a new one instead of an error about a
  // wrong one.
  expect(check).toMatchObject({ otpId: undefined, needsNewCode: true, isWrong: false })
  await check.requestSMSConfirmPhone()
  // Tries start again from zero with the new code.
  expect(check).toMatchObject({ otpId: '7', needsNewCode: false, attempts: 0 })
})

test('a right code isn\'t called wrong because the person can\'t be looked up', async () => {
  const { profileService } = Orvia.services
  vi.spyOn(profileService, 'sendSMSRequestConfirmPhone').mockResolvedValue({ otpId: '7' })
  vi.spyOn(profileService, 'verifySmsOtp').mockResolvedValue({ responseCode: 'SUCCESS' })
  // The failure comes after the code was accepted, so it must not count against the code.
  vi.spyOn(profileService, 'getUserIdentities').mockRejectedValue(new ApiError(500, { config: {} } as never))
  const check = useIdentityCheck({})
  await check.requestSMSConfirmPhone()
  await check.confirmOneTimePasscode()
  expect(check).toMatchObject({ isPhoneProven: true, isWrong: false, asking: { failure: 'Oops. Something went wrong.' } })
})
