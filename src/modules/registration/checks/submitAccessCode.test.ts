/*
 * Enters three codes one after another in a single wizard and compares the name and e-mail after
 * each. The service is mocked, so what changes the forms is the code under test, with its record
 * of the last code and of whether that code's person was known.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/modules/login/account_links/accountAccessService'
import '@/services'
import '@/shared/commonUtils/later'
import { pagesOf } from '../wizard/flows'
import { useWizard } from '../wizard/useWizard'
import { submitAccessCode } from './submitAccessCode'

test('what one access code tells of a person is gone with the next, and what members have typed themselves stays', async () => {
  // Typed as 'hers' but stored as 'HERS': the mock finds Rosa because the code is normalised
  // before the request.
  const known: Record<string, object> = { HERS: { details: { first_name: 'Rosa', email: 'rosa@sample.test' } } }
  vi.spyOn(Orvia.services.accountAccessService, 'verifyRegistrationCode')
    .mockImplementation(async ({ registration_code }) => (known[registration_code] ?? {}) as never)
  const wizard = Object.assign(useWizard({}), pagesOf('accessCode'))
  const { accessCodeForm, personalInfoForm: person, registrationForm: account } = wizard.forms
  const enter = async (code: string) => {
    accessCodeForm.code = code
    await submitAccessCode(wizard)
    return [person.firstName, account.email]
  }
  expect(await enter('hers')).toEqual(['Rosa', 'rosa@sample.test'])
  // No details for this code, but Rosa was known, so her data is blanked.
  expect(await enter('his')).toEqual(['', ''])
  Object.assign(person, { firstName: 'Paul' })
  // The last code knew nobody, so nothing is blanked and Paul stays.
  expect(await enter('other')).toEqual(['Paul', ''])
})
