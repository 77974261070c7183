import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import { pagesOf, placeOf } from '../wizard/flows'
import { useWizard } from '../wizard/useWizard'
import { submitTOSAccepted } from './policies'

test('of two sets of terms the second is still to be accepted after a reload', async () => {
  const { appStorage, profileService } = Orvia.services
  appStorage.set('auth_token', 'token')
  appStorage.set('user_info', { accepted_terms: false })
  vi.spyOn(profileService, 'acceptTermsAndCondition').mockResolvedValue(undefined)
  const wizard = useWizard({})
  const { pages } = pagesOf('accessCode')
  Object.assign(wizard, { pages, cursor: placeOf(pages, 'privacy'), isLarkfield: true, privacyStep: 3 })
  await submitTOSAccepted(wizard, true)
  expect(useWizard({})).toMatchObject({ acceptedTerms: false, tosStep: 2 })
})
