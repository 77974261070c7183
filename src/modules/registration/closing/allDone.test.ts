/*
 * Finishes the registration of a member who came by single sign-on, and checks that the portal
 * login gets the wanted page and its parameter, whichever of two names the parameter arrived
 * under.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import { useWizard } from '../wizard/useWizard'
import { allDone } from './allDone'

test.each([
  ['in the browser', { params: 'seven' }], ['on the phone', { next_param: 'seven' }],
])('whom the patient portal has sent %s goes through it to the wanted page', (_, wanted) => {
  const { $featureFlags, loginFactory } = Orvia.services
  vi.spyOn($featureFlags, 'fetchFeatureFlags').mockResolvedValue(undefined as never)
  const login = vi.spyOn(loginFactory, 'patientPortalLogin').mockReturnValue()
  // Both `isSSOFlow` and `isVelmont` are needed to reach the portal login.
  allDone(Object.assign(useWizard({ next: 'labs', isSSOFlow: 'true', ...wanted }), { isVelmont: true }))
  expect(login).toHaveBeenCalledWith('labs', 'seven')
})
