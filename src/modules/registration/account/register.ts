/*
 * Creates the account and copes with an answer that gets lost. `createAccount` builds the request
 * and sends it through `wizard.ask`: a session leads to `accountCreated`, an account without one
 * to sign-in, and an error to `accountRefused`. `findAccount` learns whether a lost request worked
 * by signing in with the same e-mail and password. The caller supplies `send`, so the same
 * handling can serve different requests.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { inBrowser } from '@/core/storage/stored'
import { translate } from '@/core/texts/texts'
import { sealed } from '@/modules/login/sign_in/sealed'
import { showSuccessToast } from '@/shared/commonUtils/dialogs/queue/showSuccessToast'
import { isBirthDateRight } from '../fields/birthDate'
import { leaveForSignIn } from '../wizard/leaveForSignIn'
import type { Wizard } from '../wizard/useWizard'
import { accountCreated } from './accountCreated'
import type { NewAccount } from './accountCreated'
import { accountRefused, notCreated } from './accountRefused'
import { registrationRequest } from './registrationRequest'

type NewAccountRequest = Awaited<ReturnType<typeof registrationRequest>>

/** Signs in after a lost answer to the registration, which works if the account was created. Otherwise returns undefined. */
async function findAccount(email: string, password: string): Promise<NewAccount | undefined> {
  try {
    return await Orvia.services.accountsService.login({ username: email, password: await sealed(password) })
  } catch (error) {
    // A bad request means that these credentials open no account. Any other failure leaves the
    // question open, so it is passed on.
    if ((error as ApiError).status === OV_CONSTANTS.settings.BAD_REQUEST) return
    throw error
  }
}

const created = () => translate('Your account has been created. You can log in now.')
/** Opens sign-in, for accounts that need a second step, which registration doesn't have. */
function signInNow(wizard: Wizard) {
  showSuccessToast(created())
  leaveForSignIn(wizard)
}

export async function createAccount(
  wizard: Wizard, send: (request: NewAccountRequest) => Promise<NewAccount>, isFromCodePage = false,
) {
  // `findAccount` needs this password, even if the form changes meanwhile.
  const { password } = wizard.forms.registrationForm
  const request = await registrationRequest(wizard)
  inBrowser(OV_CONSTANTS.APP_STORAGE_KEYS.REGISTRATION_DATA).remove()
  // An answer without a token still means that the account exists. `found` takes the e-mail from
  // the request, where it is already trimmed and no longer follows the form.
  await wizard.ask(() => send(request), (account) => account?.auth_token ? accountCreated(wizard, account) : signInNow(wizard),
    (error) => accountRefused(wizard, error, isFromCodePage),
    { found: () => findAccount(request.user.email, password), success: created(), failure: notCreated() })
}

export async function register(wizard: Wizard) {
  // Has to come first, because `registrationRequest` relies on a birth date being there.
  if (!isBirthDateRight(wizard)) return
  await createAccount(wizard, (request) => Orvia.services.profileService.register<NewAccount>(request))
}
