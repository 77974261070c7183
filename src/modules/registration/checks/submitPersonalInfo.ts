import { OV_CONSTANTS } from '@/core/constants'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { accessCode, employeeId } from '../account/registrationRequest'
import { isBirthDateRight } from '../fields/birthDate'
import { trackEmployee, trackOnPage } from '../wizard/tracking'
import { refusalOf, reportError } from '../wizard/useWizard'
import type { Wizard } from '../wizard/useWizard'

interface SignupCheckResult {
  is_limited_account?: boolean
  allow_open_registration?: boolean
  client_slug?: string
  alternate_email?: string
  phone?: string
  ssn_verification_enabled?: boolean
  address_line_1?: string
  address_line_2?: string
  city?: string
  state?: string
  zipcode?: string
  is_family_member_invite?: boolean
  invitee_email?: string
}
type Texts = string[]
interface SignupRefusal {
  registration_code: Texts
  date_of_birth: Texts
  family_invite_code: Texts
  kinfold_invite_code: Texts
  employee_id: Texts
  employee_id_failed: Texts
  non_field_errors: Texts
  user_client_details: object[]
}

function personOf(wizard: Wizard) {
  const { firstName, middleName, lastName, birthDate, gender, zipCode } = wizard.forms.personalInfoForm
  const person = {
    first_name: firstName, middle_name: middleName, last_name: lastName,
    date_of_birth: birthDate!.format(OV_CONSTANTS.ISO_DATE_FORMAT), ...employeeId(wizard),
  }
  if (!wizard.noAccessCodeRegistrationFlow) return { ...person, registration_code: accessCode(wizard) }
  return {
    ...person, gender, ...!wizard.isVelmont && { zipcode: zipCode },
    ...wizard.inviteToken && { kinfold_invite_code: wizard.inviteToken },
  }
}

function keep(wizard: Wizard, answer: SignupCheckResult) {
  const { forms: { addressInfoForm, registrationForm }, found, mastercard_idp } = wizard
  wizard.found = {
    isLimited: !!answer.is_limited_account, isOpen: !!answer.allow_open_registration,
    asksForSsn: !!answer.ssn_verification_enabled,
    clientSlug: answer.client_slug ?? (mastercard_idp ? '' : found.clientSlug),
    email: answer.alternate_email ?? '', phone: answer.phone ?? '',
    hasOtherContact: !!(answer.alternate_email || answer.phone),
  }
  registrationForm.email ||= answer.invitee_email ?? ''
  // The identity service has given an address that the member is just confirming.
  if (mastercard_idp) return
  Object.assign(addressInfoForm, {
    address1: answer.address_line_1 ?? '', address2: answer.address_line_2 ?? '', city: answer.city ?? '',
    state: answer.state, zipCode: answer.zipcode ?? '',
  })
}

/** Fills in city and state. False: the client's members don't live there. */
async function lookUpZipCode({ forms, inviteToken, mastercard_idp, serviceArea, stateOptions }: Wizard): Promise<boolean> {
  const { commonUtils } = Orvia.services
  const { zipCode } = forms.personalInfoForm
  if (!zipCode) return true
  try {
    const place = await commonUtils.getCityStateFromZipcode(zipCode)
    if (!place) {
      commonUtils.captureException(`Google geocode API returned empty response for zipcode ${zipCode}`)
      return true
    }
    // A territory may lack in the list.
    const code = stateOptions.find(({ value }) => place.state && value === place.state.value)?.value
    if (!inviteToken && serviceArea && !code) return false
    if (!mastercard_idp) Object.assign(forms.addressInfoForm, { state: code, city: place.city })
  } catch { /* The member fills them in. */ }
  return true
}

async function explain(wizard: Wizard, error: unknown) {
  const refusal = refusalOf<SignupRefusal>(error)
  if (!refusal) return reportError(error)
  const code = refusal.registration_code ?? refusal.family_invite_code ?? refusal.kinfold_invite_code

  if (refusal.registration_code) wizard.refusal = code![0]
  else if (refusal.date_of_birth) await wizard.refuse({ date_of_birth: refusal.date_of_birth })
  else if (code) wizard.refusal = code[0]
  else if (refusal.employee_id) await wizard.refuse({ employee_id: refusal.employee_id })
  else if (refusal.employee_id_failed) {
    wizard.fieldRefusals.employee_id = refusal.employee_id_failed[0]
    trackEmployee('match-failed')
  } else if (refusal.non_field_errors) wizard.refusal = refusal.non_field_errors[0]
  else if (refusal.user_client_details) {
    const loginData = refusal.user_client_details[0]
    void openPage('registered_on_client', { loginData })
  }
}

/** Asks whether this person may register, and with which client. */
export function submitPersonalInfo(wizard: Wizard) {
  if (Orvia.rootScope.isOrvia) trackOnPage('Clicked Next')
  return wizard.busy(async () => {
    if (!isBirthDateRight(wizard)) return
    wizard.found = wizard.nothingFound()
    const { profileService } = Orvia.services
    const asksForData = wizard.noAccessCodeRegistrationFlow
    try {
      const answer = await (asksForData ? profileService.verifySignupAllowed : profileService.companyCodeCheck)<
        SignupCheckResult>(personOf(wizard))
      keep(wizard, answer)
      const isPlaceKnown = !asksForData && !!(answer.city || answer.state) || wizard.isVelmont
      if (isPlaceKnown || await lookUpZipCode(wizard)) wizard.changePage()
      else await wizard.refuse({ zipcode: wizard.serviceArea })
    } catch (error) {
      await explain(wizard, error)
    }
  })
}
