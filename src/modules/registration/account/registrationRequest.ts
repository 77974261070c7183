/*
 * Builds the body of a registration request from the wizard's forms. The password is hashed, and
 * the access code and the employee ID are left out when there is none, instead of being sent
 * empty.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { withoutBlanks } from '../checks/submitRegistration'
import type { Wizard } from '../wizard/useWizard'

/** Empty unless the member works for the client. */
export const employeeId = ({ employeeIdRegistration, forms }: Wizard) =>
  employeeIdRegistration && forms.employeeID ? { employee_id: forms.employeeID } : {}

/** In capitals, as the platform knows it. */
export const accessCode = ({ forms }: Wizard) => forms.accessCodeForm.code.toUpperCase()

/**
 * `2025550123` becomes `+12025550123`, while a number that starts with a plus stays as it is.
 */
const international = (phone: string) => phone.startsWith('+') ? phone : `+1${phone}`

export async function registrationRequest(wizard: Wizard) {
  const { $crypto, commonUtils } = Orvia.services
  const { addressInfoForm: address, personalInfoForm: person, registrationForm: account } = wizard.forms
  const phone = withoutBlanks(account.phone)
  const { found: { clientSlug }, mastercard_idp: isVerified } = wizard
  const code = accessCode(wizard)
  // The ZIP code from the address form wins over the one given with the name, except for verified
  // members, where only the latter is read. Spreading a falsy value adds no key, so an unverified
  // member with the code `AB1` sends `company_code` but no `client_slug`.
  return {
    user: {
      first_name: person.firstName, middle_name: person.middleName, last_name: person.lastName,
      date_of_birth: person.birthDate!.format(OV_CONSTANTS.ISO_DATE_FORMAT), gender: person.gender,
      phone: isVerified ? international(phone) : phone, email: account.email.trim(),
      language: commonUtils.getCurrentLanguageCode(), password: await $crypto.hash(account.password),
      ...employeeId(wizard),
    },
    address_line_1: address.address1.trim(), address_line_2: address.address2.trim(), city: address.city.trim(),
    state: address.state, zipcode: (isVerified ? person.zipCode : address.zipCode || person.zipCode).trim(),
    // Without an access code only the slug names the client.
    ...(isVerified || !code && clientSlug) && { client_slug: clientSlug },
    ...code && { company_code: code },
  }
}
