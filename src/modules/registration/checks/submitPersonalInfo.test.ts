import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import '@/shared/commonUtils/later'
import { pagesOf, placeOf } from '../wizard/flows'
import type { Flow } from '../wizard/flows'
import { useWizard } from '../wizard/useWizard'
import { submitPersonalInfo } from './submitPersonalInfo'

test.each<[string, Flow, object | null, [isNextPage: boolean, city: string]]>([
  ['whom the client doesn\'t know has to live where it has members', 'dataValidation', null, [false, '']],
  ['whom it knows may have moved, and finds their address as it is known', 'dataValidation', { city: 'Brooklyn', state: 'NY' }, [true, 'Brooklyn']],
  ['an access code holds everywhere', 'accessCode', {}, [true, '']],
])('%s', async (_, flow, answer, expected) => {
  const { commonUtils, profileService } = Orvia.services
  vi.spyOn(commonUtils, 'getCityStateFromZipcode').mockResolvedValue({ city: 'Beverly Hills', state: { value: 'CA', displayText: 'California' } })
  for (const check of ['verifySignupAllowed', 'companyCodeCheck'] as const) vi.spyOn(profileService, check).mockResolvedValue(answer)
  const wizard = Object.assign(useWizard({ date_of_birth: '1980-05-14', zipcode: '90210' }), pagesOf(flow), {
    flow, noAccessCodeRegistrationFlow: flow === 'dataValidation', serviceArea: 'Only in NY.', stateOptions: [{ value: 'NY', displayText: 'New York' }],
  })
  wizard.openPage('addPersonalInfo')
  await submitPersonalInfo(wizard)
  expect([wizard.cursor === placeOf(wizard.pages, 'addPersonalInfo2'), wizard.forms.addressInfoForm.city]).toEqual(expected)
})

test('nothing is kept of a ZIP code where the client has no members', async () => {
  const { commonUtils, profileService } = Orvia.services
  const newYork = { city: 'New York', state: { value: 'NY', displayText: 'New York' } }
  const lookUp = vi.spyOn(commonUtils, 'getCityStateFromZipcode').mockResolvedValue(newYork)
  vi.spyOn(profileService, 'verifySignupAllowed').mockResolvedValue({})
  const wizard = Object.assign(useWizard({ date_of_birth: '1980-05-14' }), pagesOf('dataValidation'), {
    flow: 'dataValidation', noAccessCodeRegistrationFlow: true, serviceArea: 'Only in NY.', stateOptions: [newYork.state],
  })
  const submit = async (zipCode: string) => {
    wizard.openPage('addPersonalInfo')
    wizard.forms.personalInfoForm.zipCode = zipCode
    await submitPersonalInfo(wizard)
  }
  await submit('10001')
  wizard.forms.addressInfoForm.address1 = '5 Main St'
  lookUp.mockResolvedValueOnce({ city: 'Beverly Hills', state: { value: 'CA', displayText: 'California' } })
  await submit('90210')
  await submit('10001')
  expect(wizard.forms.addressInfoForm).toMatchObject({ address1: '5 Main St', city: 'New York', state: 'NY', zipCode: '10001' })
})
