/*
 * Checks which part of the policies a member sees after a reload or a new sign-in. Calling
 * `useWizard` again stands for the reload, as the new wizard has to restore its state from
 * storage.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import { pagesOf, placeOf } from '../wizard/flows'
import { useWizard } from '../wizard/useWizard'
import { keepTicks, nextStep, submitTOSAccepted } from './policies'

test('of two sets of terms the second is still to be accepted after a reload', async () => {
  const { appStorage, profileService } = Orvia.services
  // Without a token the submit would leave for the sign-in page instead.
  appStorage.set('auth_token', 'token')
  appStorage.set('user_info', { accepted_terms: false })
  vi.spyOn(profileService, 'acceptTermsAndCondition').mockResolvedValue(undefined)
  const wizard = useWizard({})
  const { pages } = pagesOf('accessCode')
  // Part 3 holds the terms, where Larkfield's members go from the first set to the second without
  // leaving the part.
  Object.assign(wizard, { pages, cursor: placeOf(pages, 'privacy'), isLarkfield: true, privacyStep: 3 })
  await submitTOSAccepted(wizard, true)
  expect(useWizard({})).toMatchObject({ acceptedTerms: false, tosStep: 2 })
})

// Progress belongs to the `uuid` in the session: 'nia' finds part 2 and her tick again, 'zed'
// starts at part 1 with no ticks.
test.each([
  ['the same member', 'nia', 2, { checked: true }],
  ['another one', 'zed', 1, {}],
])('after a session that ran out, %s goes on where they were', (_, uuid, step, ticks) => {
  const { appStorage } = Orvia.services
  appStorage.set('user_info', { uuid: 'nia' })
  const wizard = Object.assign(useWizard({}), pagesOf('accessCode'), { termsOfServiceForm: { checked: true } })
  nextStep(wizard)
  keepTicks(wizard)
  appStorage.set('user_info', { uuid })
  const { privacyStep, termsOfServiceForm } = useWizard({})
  expect([privacyStep, termsOfServiceForm]).toEqual([step, ticks])
})
