import { Orvia } from '@/core/orvia'
import { accountCreated } from '../account/accountCreated'
import type { NewAccount } from '../account/accountCreated'
import { accountRefused } from '../account/accountRefused'
import { registrationRequest } from '../account/registrationRequest'
import type { Wizard } from '../wizard/useWizard'

/** The right code makes the account at once. */
export function submitTFAAndRegister(wizard: Wizard) {
  const { sentCode, forms: { securityVerificationForm: form } } = wizard
  if (!sentCode) return
  return wizard.busy(async () => {
    let account: NewAccount
    try {
      const registration_data = { ...await registrationRequest(wizard), client_slug: wizard.found.clientSlug }
      account = await Orvia.services.profileService.twoFactorAuhenticationRegistration<NewAccount>({
        uid: sentCode.uid, validation_token: sentCode.validation_token, totp: form.code, registration_data,
      })
    } catch (error) {
      return accountRefused(wizard, error, true)
    }
    form.unsuccessfulAttempts = 0
    await accountCreated(wizard, account)
  })
}
