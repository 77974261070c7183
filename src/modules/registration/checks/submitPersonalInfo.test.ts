/*
 * Submits the personal data page with mocked services and checks three results: whether the wizard
 * moves on, what the address form holds, and which states the address fields offer. The ZIP
 * look-up mostly answers with a place in California while the client serves New York, so a person
 * gets through if that look-up is skipped. The wizard is set up by hand with the pages and flags
 * of one flow, and its page has to be opened before the submit.
 */
import { shallowMount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import '@/shared/commonUtils/later'
import AddressFields from '../fields/address_fields.vue'
import { pagesOf, placeOf } from '../wizard/flows'
import type { Flow } from '../wizard/flows'
import { useWizard } from '../wizard/useWizard'
import type { Wizard } from '../wizard/useWizard'
import { submitPersonalInfo } from './submitPersonalInfo'

const NEW_YORK = { value: 'NY', displayText: 'New York' }
const CALIFORNIA = { value: 'CA', displayText: 'California' }

/**
 * Mounts the address fields shallowly and reads the options handed to the select stub, so the
 * count is what a member could choose from: 1 for the client's own states, 2 for the full list.
 */
const statesOf = (wizard: Wizard) =>
  shallowMount(AddressFields, { props: { vm: wizard }, global: { mocks: { $t: String } } })
    .getComponent({ name: 'floating_select' }).props('options') as unknown[]

// In the first row 90210 gives CA, which isn't in `stateOptions`, so the person is refused before
// any address is filled in and the city stays ''. In the second the answer has a city, which skips
// the look-up and fills in Brooklyn. In the third the access code skips it, and the empty answer
// leaves the city ''.
test.each<[string, Flow, object | null, [isNextPage: boolean, city: string, states: number]]>([
  ['whom the client doesn\'t know has to live where it has members', 'dataValidation', null, [false, '', 1]],
  ['whom it knows may have moved, and finds their address as it is known', 'dataValidation', { city: 'Brooklyn', state: 'NY' }, [true, 'Brooklyn', 2]],
  ['an access code holds everywhere', 'accessCode', {}, [true, '', 2]],
])('%s', async (_, flow, answer, expected) => {
  const { commonUtils, profileService } = Orvia.services
  vi.spyOn(commonUtils, 'getCityStateFromZipcode').mockResolvedValue({ city: 'Beverly Hills', state: CALIFORNIA })
  // Without an access code the person is checked by `verifySignupAllowed`, with one by
  // `companyCodeCheck`, so both get the row's answer. An answer of null is treated like {}.
  for (const check of ['verifySignupAllowed', 'companyCodeCheck'] as const) vi.spyOn(profileService, check).mockResolvedValue(answer)
  const wizard = Object.assign(useWizard({ date_of_birth: '1980-05-14', zipcode: '90210' }), pagesOf(flow), {
    flow, noAccessCodeRegistrationFlow: flow === 'dataValidation', serviceArea: 'Only in NY.', stateOptions: [NEW_YORK], allStates: [NEW_YORK, CALIFORNIA],
  })
  wizard.openPage('addPersonalInfo')
  await submitPersonalInfo(wizard)
  expect([wizard.cursor === placeOf(wizard.pages, 'addPersonalInfo2'), wizard.forms.addressInfoForm.city, statesOf(wizard).length])
    .toEqual(expected)
})

test('a ZIP code where Velmont\'s client has no members stops whoever comes from the identity check', async () => {
  const { commonUtils, profileService } = Orvia.services
  vi.spyOn(commonUtils, 'getCityStateFromZipcode').mockResolvedValue({ city: 'Beverly Hills', state: CALIFORNIA })
  vi.spyOn(profileService, 'verifySignupAllowed').mockResolvedValue({})
  // `mastercard_idp` matters here: with `isVelmont` alone the ZIP code wouldn't be looked up, and
  // the page would change.
  const wizard = Object.assign(useWizard({ date_of_birth: '1980-05-14', zipcode: '90210' }), pagesOf('identityAssist'), {
    flow: 'identityAssist', isVelmont: true, mastercard_idp: true, noAccessCodeRegistrationFlow: true, serviceArea: 'Only in NY.',
    stateOptions: [NEW_YORK],
  })
  wizard.openPage('addPersonalInfoFull')
  await submitPersonalInfo(wizard)
  expect(wizard.cursor).toBe(placeOf(wizard.pages, 'addPersonalInfoFull'))
})

test('who comes from the identity check says where they live before the client is asked whether it knows them', () => {
  const wizard = Object.assign(useWizard({}), {
    flow: 'identityAssist', noAccessCodeRegistrationFlow: true, stateOptions: [NEW_YORK], allStates: [NEW_YORK, CALIFORNIA],
  })
  // Nothing has been submitted yet, so the list must not be narrowed to the client's one state.
  expect(statesOf(wizard)).toHaveLength(2)
})

test('nothing is kept of a ZIP code where the client has no members', async () => {
  const { commonUtils, profileService } = Orvia.services
  const newYork = { city: 'New York', state: NEW_YORK }
  const lookUp = vi.spyOn(commonUtils, 'getCityStateFromZipcode').mockResolvedValue(newYork)
  vi.spyOn(profileService, 'verifySignupAllowed').mockResolvedValue({})
  const wizard = Object.assign(useWizard({ date_of_birth: '1980-05-14' }), pagesOf('dataValidation'), {
    flow: 'dataValidation', noAccessCodeRegistrationFlow: true, serviceArea: 'Only in NY.', stateOptions: [newYork.state],
  })
  const submit = async (zipCode: string) => {
    // An accepted submit leaves the page, so it is opened again each time.
    wizard.openPage('addPersonalInfo')
    wizard.forms.personalInfoForm.zipCode = zipCode
    await submitPersonalInfo(wizard)
  }
  await submit('10001')
  wizard.forms.addressInfoForm.address1 = '5 Main St'
  // Holds for one look-up. The third submit gets New York again.
  lookUp.mockResolvedValueOnce({ city: 'Beverly Hills', state: CALIFORNIA })
  await submit('90210')
  await submit('10001')
  // The refused ZIP code is not recorded as the last place filled in. The third submit therefore
  // matches the first, and the typed street isn't overwritten with ''.
  expect(wizard.forms.addressInfoForm).toMatchObject({ address1: '5 Main St', city: 'New York', state: 'NY', zipCode: '10001' })
})
