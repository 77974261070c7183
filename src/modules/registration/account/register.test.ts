/*
 * Covers a registration whose answer is lost and whose account isn't found until a later request
 * of the wizard. The member must then hear that the account exists and that the change made in
 * between wasn't saved.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import moment from '@/core/texts/moment'
import '@/services'
import '@/shared/commonUtils/later'
import { pagesOf } from '../wizard/flows'
import { useWizard } from '../wizard/useWizard'
import { register } from './register'

test('an account whose answer was lost is found on any page, and tells what has changed since', async () => {
  const { accountsService, profileService } = Orvia.services
  // It isn't a bad request, so `findAccount` rethrows it instead of concluding that there is no
  // account.
  const cut = new ApiError(0, { status: 0, data: undefined, config: { url: '', method: 'POST', params: {} } })
  vi.spyOn(profileService, 'register').mockRejectedValue(cut)
  // The second sign-in wants a one-time code, which registration can't ask for.
  vi.spyOn(accountsService, 'login').mockRejectedValueOnce(cut).mockResolvedValue({ two_factor_auth_type: 'auth_choice' } as never)
  const notices = vi.spyOn(Orvia.rootScope.notification, 'next')
  const wizard = Object.assign(useWizard({}), pagesOf('accessCode'))
  Object.assign(wizard.forms.personalInfoForm, { firstName: 'Carla', birthDate: moment('1980-05-14') })
  await register(wizard)

  // Changed after the request was built, so the account still has the old name.
  wizard.forms.personalInfoForm.firstName = 'Clara'
  const next = vi.fn()
  await wizard.ask(() => Promise.resolve(), next)
  expect(next).not.toHaveBeenCalled()
  expect(notices.mock.calls.map(([notice]) => notice?.heading)).toEqual(['Your last changes weren’t saved', 'Success!'])
  // The answer has no `auth_token`, so `accountCreated` never runs.
  expect(wizard.hasAccount).toBe(false)
})
