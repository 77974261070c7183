import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { inBrowser } from '@/core/storage/stored'
import { translate } from '@/core/texts/texts'
import { isBirthDateRight } from '../fields/birthDate'
import type { Wizard } from '../wizard/useWizard'
import { accountCreated } from './accountCreated'
import type { NewAccount } from './accountCreated'
import { accountRefused, notCreated } from './accountRefused'
import { registrationRequest } from './registrationRequest'

type NewAccountRequest = Awaited<ReturnType<typeof registrationRequest>>

/** When the answer is lost there may be an account all the same: then its password opens it. */
async function findAccount({ user: { email, password } }: NewAccountRequest): Promise<NewAccount | undefined> {
  try {
    return await Orvia.services.accountsService.login({ username: email, password })
  } catch (error) {
    if ((error as ApiError).status === OV_CONSTANTS.settings.BAD_REQUEST) return
    throw error
  }
}

/** Makes the account from all that the member has filled in. */
export async function createAccount(
  wizard: Wizard, send: (request: NewAccountRequest) => Promise<NewAccount>, isFromCodePage = false,
) {
  const request = await registrationRequest(wizard)
  inBrowser(OV_CONSTANTS.APP_STORAGE_KEYS.REGISTRATION_DATA).remove()
  await wizard.ask(() => send(request), (account) => accountCreated(wizard, account),
    (error) => accountRefused(wizard, error, isFromCodePage),
    { entry: request, found: () => findAccount(request), success: translate('Your account has been created. You can log in now.'), failure: notCreated() })
}

export async function register(wizard: Wizard) {
  if (!isBirthDateRight(wizard)) return
  await createAccount(wizard, (request) => Orvia.services.profileService.register<NewAccount>(request))
}
