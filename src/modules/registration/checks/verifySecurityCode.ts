import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { inBrowser } from '@/core/storage/stored'
import { employeeId } from '../account/registrationRequest'
import type { Wizard } from '../wizard/useWizard'

const { SERVER_ERROR } = OV_CONSTANTS.settings

/** Counter of a person's failed attempts on this device. Its key is a hash, which doesn't reveal who the person is. */
async function attemptsOf({ found, forms: { personalInfoForm: person } }: Wizard) {
  const identity = [
    found.clientSlug, person.firstName, person.middleName, person.lastName, person.gender, person.zipCode,
    person.birthDate!.format(OV_CONSTANTS.ISO_DATE_FORMAT),
  ].join('-')
  return inBrowser<number>(`identity_check-${await Orvia.services.$crypto.hash(identity)}`, 'device')
}

/** Reads the counter again: after a correction of name or birth date it is another person's. */
export async function countAttempts(wizard: Wizard) {
  const attempts = await attemptsOf(wizard)
  wizard.forms.ssnVerificationForm.unsuccessfulAttempts = attempts.get() ?? 0
  wizard.invalidSSN = false
  return attempts
}

/** Compares the last digits of the social security number. */
export async function verifySecurityCode(wizard: Wizard) {
  const { addressInfoForm, personalInfoForm: person, ssnVerificationForm: form } = wizard.forms
  const attempts = await countAttempts(wizard)
  if (form.unsuccessfulAttempts >= form.allowedAttempts) return

  return wizard.ask(() => Orvia.services.profileService.verifySSN({
    client_slug: wizard.found.clientSlug,
    first_name: person.firstName, middle_name: person.middleName, last_name: person.lastName,
    date_of_birth: person.birthDate!.format(OV_CONSTANTS.ISO_DATE_FORMAT), gender: person.gender,
    zipcode: person.zipCode || addressInfoForm.zipCode,
    ssn_code: form.ssnDigits.padStart(OV_CONSTANTS.LAST_DIGIT_SSN_MAX_LENGTH, '0'), ...employeeId(wizard),
  }), () => {
    attempts.remove()
    wizard.changePage()
  }, (error) => {
    // After a server error the number wasn't checked.
    if (error.status >= SERVER_ERROR) return wizard.refuse({})
    wizard.invalidSSN = true
    attempts.set(++form.unsuccessfulAttempts)
  })
}
