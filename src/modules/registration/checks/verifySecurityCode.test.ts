/*
 * Lets the check of the social security number fail with various statuses and follows the attempt
 * counter. The counter is stored per person, so the order of the steps matters: each one builds on
 * the failures before it.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import '@/services'
import { dateOf } from '../wizard/forms'
import { useWizard } from '../wizard/useWizard'
import { countAttempts, verifySecurityCode } from './verifySecurityCode'

test('only an answer of the platform counts as a wrong number', async () => {
  const wizard = useWizard({ first_name: 'Sue' })
  wizard.forms.personalInfoForm.birthDate = dateOf('1980-05-14')
  const verify = vi.spyOn(Orvia.services.profileService, 'verifySSN')
  const fail = async (status: number) => {
    verify.mockRejectedValueOnce(new ApiError(status, { status, data: {}, config: { url: '', method: 'POST', params: {} } }))
    await verifySecurityCode(wizard)
    return [wizard.invalidSSN, wizard.forms.ssnVerificationForm.unsuccessfulAttempts]
  }

  // Six failures that must leave the counter at 0.
  for (const status of [-1, 500, 503, 500, 504, 500]) expect(await fail(status)).toEqual([false, 0])
  for (let times = 1; times <= 5; times++) expect(await fail(400)).toEqual([true, times])
  await verifySecurityCode(wizard)
  // Six failures above and five refusals make 11. The call after the fifth refusal stops at the
  // limit without a request.
  expect(verify).toHaveBeenCalledTimes(11)

  // Another birth date makes it another person.
  wizard.forms.personalInfoForm.birthDate = dateOf('1980-05-15')
  // The birth date is part of the hashed key, so this reads a fresh counter.
  await countAttempts(wizard)
  expect([wizard.invalidSSN, wizard.forms.ssnVerificationForm.unsuccessfulAttempts]).toEqual([false, 0])
})
