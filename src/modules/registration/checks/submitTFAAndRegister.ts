/*
 * Completes the registration with the one-time code the member typed, together with the two
 * identifiers kept from when that code was sent.
 */
import { Orvia } from '@/core/orvia'
import type { NewAccount } from '../account/accountCreated'
import { createAccount } from '../account/register'
import type { Wizard } from '../wizard/useWizard'

/** Sends the one-time code with the registration: the right code creates the account. */
export async function submitTFAAndRegister(wizard: Wizard) {
  const { found, sentCode, forms: { securityVerificationForm: { code: totp } } } = wizard
  // Without a sent code there is nothing to confirm, so no request goes out.
  if (!sentCode) return
  const { uid, validation_token } = sentCode
  await createAccount(wizard, (request) => Orvia.services.profileService.twoFactorAuhenticationRegistration<NewAccount>({
    uid, validation_token, totp, registration_data: { ...request, client_slug: found.clientSlug },
  }), true)
}
