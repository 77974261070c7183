import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { inBrowser } from '@/core/storage/stored'
import { isBirthDateRight } from '../fields/birthDate'
import type { Wizard } from '../wizard/useWizard'
import { accountCreated } from './accountCreated'
import type { NewAccount } from './accountCreated'
import { accountRefused } from './accountRefused'
import { registrationRequest } from './registrationRequest'

/** Makes the account from all that the member has filled in. */
export function register(wizard: Wizard): Promise<void> {
  return wizard.busy(async () => {
    if (!isBirthDateRight(wizard)) return
    inBrowser(OV_CONSTANTS.APP_STORAGE_KEYS.REGISTRATION_DATA).remove()
    const { profileService } = Orvia.services
    let account: NewAccount
    try {
      account = await profileService.register<NewAccount>(await registrationRequest(wizard))
    } catch (error) {
      return accountRefused(wizard, error)
    }
    await accountCreated(wizard, account)
  })
}
