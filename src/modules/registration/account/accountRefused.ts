import { OV_CONSTANTS } from '@/core/constants'
import { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'
import { placeOf } from '../wizard/flows'
import type { PageName } from '../wizard/flows'
import { refusalOf, reportError } from '../wizard/useWizard'
import type { Wizard } from '../wizard/useWizard'

type Texts = string[]
interface AccountRefusal {
  totp: Texts
  company_code: Texts
  user: Record<string, Texts>
  state: Texts
  non_field_errors: Texts
}

const ACCOUNT_FIELDS = ['email', 'phone', 'password']
const PERSONAL_FIELDS = ['first_name', 'last_name', 'date_of_birth']

/** The pages that ask for what was refused; a flow has one of them. */
function pagesFor(refusal: Partial<AccountRefusal>, hasAddressPage: boolean): PageName[] | undefined {
  const isAbout = (fields: string[]) => fields.some((field) => refusal.user?.[field])
  if (isAbout(ACCOUNT_FIELDS)) return ['createAccount', 'createAccountPrefilled']
  if (isAbout(PERSONAL_FIELDS)) return ['addPersonalInfo', 'addPersonalInfoFull']
  if (refusal.state) return hasAddressPage ? ['addPersonalInfo2'] : ['addPersonalInfo', 'addPersonalInfoFull']
}

/** Leads back to what has to change, and says there what is wrong. */
export async function accountRefused(wizard: Wizard, error: unknown, isFromCodePage = false): Promise<void> {
  const refusal = refusalOf<AccountRefusal>(error)
  if (!refusal) {
    const { status, response } = error as ApiError
    if (status !== OV_CONSTANTS.settings.FORBIDDEN_CODE) return reportError(error)
    wizard.registrationDisabledError = (response.data as { detail?: string }).detail ?? ''
    return
  }

  const attempts = wizard.forms.securityVerificationForm
  if (isFromCodePage && refusal.totp) {
    attempts.unsuccessfulAttempts = Math.min(attempts.unsuccessfulAttempts + 1, attempts.allowedAttempts)
    return wizard.refuse({ totp: refusal.totp })
  }
  attempts.unsuccessfulAttempts = 0

  const codeRefusal = !wizard.mastercard_idp && (refusal.company_code ?? refusal.user?.registration_code)
  if (codeRefusal) {
    wizard.open(0)
    if (wizard.flow === 'accessCode') return wizard.refuse({ registration_code: codeRefusal })
    wizard.refusal = codeRefusal[0]
    return
  }
  const pages = pagesFor(refusal, placeOf(wizard.pages, 'addPersonalInfo2') >= 0)
  if (pages) {
    wizard.openPage(...pages)
    return wizard.refuse({ ...refusal.user, state: refusal.state })
  }
  if (refusal.non_field_errors && isFromCodePage) await wizard.refuse({ totp: refusal.non_field_errors })
  else if (refusal.non_field_errors) wizard.refusal = refusal.non_field_errors[0]
  else reportError(error, translate(
    'There was an error with creating your account, please try again later or contact technical support'))
}
