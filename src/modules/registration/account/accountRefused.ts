/*
 * Decides where a refused registration is explained: in a general text, at the one-time code, or
 * on the page that asks for the refused data. The checks run in a fixed order, and the first match
 * ends them: a forbidden request with a detail, other statuses, the one-time code, the access
 * code, the form's fields, and then general errors. When another page is opened, the reasons
 * follow through `refuseNext`.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'
import { placeOf } from '../wizard/flows'
import type { PageName } from '../wizard/flows'
import type { Wizard } from '../wizard/useWizard'

const { settings } = OV_CONSTANTS

type Texts = string[]
interface AccountRefusal {
  totp: Texts
  company_code: Texts
  user: Record<string, Texts>
  address_line_1: Texts
  address_line_2: Texts
  city: Texts
  state: Texts
  zipcode: Texts
  non_field_errors: Texts
  detail: string
}

const ACCOUNT_FIELDS = ['email', 'phone', 'password']
const PERSONAL_FIELDS = ['first_name', 'middle_name', 'last_name', 'date_of_birth', 'gender']

export const notCreated = () =>
  translate('There was an error with creating your account, please try again later or contact technical support')

const addressOf = ({ address_line_1, address_line_2, city, state, zipcode }: Partial<AccountRefusal>) =>
  ({ address_line_1, address_line_2, city, state, zipcode })

/** The pages that ask for what was refused. Each flow has one of them. */
function pagesFor(refusal: Partial<AccountRefusal>, { noAccessCodeRegistrationFlow, pages }: Wizard): PageName[] | undefined {
  const isAbout = (fields: string[]) => fields.some((field) => refusal.user?.[field])
  if (isAbout(ACCOUNT_FIELDS)) return ['createAccount', 'createAccountPrefilled']
  // Without an access code, the ZIP code is asked on the page with the name.
  const isAboutPerson = isAbout(PERSONAL_FIELDS) || (!!refusal.zipcode && noAccessCodeRegistrationFlow)
  // Nothing here belongs to a page, so the caller falls back to the general errors.
  if (!isAboutPerson && !Object.values(addressOf(refusal)).some(Boolean)) return
  // A refused city alone opens `addPersonalInfo2` where the flow has it. Together with a first
  // name it opens the page with the name, which comes first.
  return !isAboutPerson && placeOf(pages, 'addPersonalInfo2') >= 0 ? ['addPersonalInfo2'] : ['addPersonalInfo', 'addPersonalInfoFull']
}

/** Opens the page with the refused fields, and shows the reasons there. */
export function accountRefused(wizard: Wizard, { response, status }: ApiError, isFromCodePage: boolean): string | void {
  const refusal = (response?.data ?? {}) as Partial<AccountRefusal>
  if (status === settings.FORBIDDEN_CODE && refusal.detail) return refusal.detail
  if (status !== settings.BAD_REQUEST) return wizard.refuse({})

  const attempts = wizard.forms.securityVerificationForm
  if (isFromCodePage && refusal.totp) {
    // Stops at the limit: with 3 attempts allowed, a fourth wrong code leaves the count at 3.
    // `generateOTP` compares against the same limit.
    attempts.unsuccessfulAttempts = Math.min(attempts.unsuccessfulAttempts + 1, attempts.allowedAttempts)
    return wizard.refuse({ totp: refusal.totp })
  }
  attempts.unsuccessfulAttempts = 0

  // The refusal can name the access code under either key. Both end up at the one field on the
  // first page.
  const codeRefusal = !wizard.mastercard_idp && (refusal.company_code ?? refusal.user?.registration_code)
  if (codeRefusal) {
    wizard.open(0)
    return void wizard.refuseNext({ registration_code: codeRefusal })
  }
  const pages = pagesFor(refusal, wizard)
  if (pages) {
    wizard.openPage(...pages)
    return void wizard.refuseNext({ ...refusal.user, ...addressOf(refusal) })
  }
  if (refusal.non_field_errors) return wizard.refuse({ [isFromCodePage ? 'totp' : '']: refusal.non_field_errors })
  return notCreated()
}
