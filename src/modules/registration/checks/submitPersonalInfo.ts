import { OV_CONSTANTS } from '@/core/constants'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { register } from '../account/register'
import { accessCode, employeeId } from '../account/registrationRequest'
import { isBirthDateRight } from '../fields/birthDate'
import { trackEmployee, trackOnPage } from '../wizard/tracking'
import type { Wizard } from '../wizard/useWizard'
import { askForProof, isWelcome } from './submitRegistration'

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
  const { forms: { registrationForm }, found, mastercard_idp } = wizard
  wizard.found = {
    isLimited: !!answer.is_limited_account, isListed: !!(answer.city || answer.state), isOpen: !!answer.allow_open_registration,
    asksForSsn: !!answer.ssn_verification_enabled,
    clientSlug: answer.client_slug || (mastercard_idp ? '' : found.clientSlug),
    email: answer.alternate_email ?? '', phone: answer.phone ?? '',
    hasOtherContact: !!(answer.alternate_email || answer.phone),
  }
  registrationForm.email ||= answer.invitee_email ?? ''
}

function fillInAddress({ forms: { addressInfoForm, personalInfoForm }, noAccessCodeRegistrationFlow }: Wizard, answer: SignupCheckResult) {
  Object.assign(addressInfoForm, {
    address1: answer.address_line_1 ?? '', address2: answer.address_line_2 ?? '', city: answer.city ?? '',
    state: answer.state,
    // Without an access code the ZIP code was typed on this page, and the address page doesn't ask for it again.
    zipCode: noAccessCodeRegistrationFlow ? personalInfoForm.zipCode : answer.zipcode ?? '',
  })
}

/** City and state of the ZIP code, as far as known. Undefined outside the client's service area. */
async function lookUpZipCode(
  { forms: { personalInfoForm: { zipCode } }, inviteToken, serviceArea, stateOptions }: Wizard,
): Promise<Pick<SignupCheckResult, 'city' | 'state'> | undefined> {
  const { commonUtils } = Orvia.services
  if (!zipCode) return {}
  try {
    const place = await commonUtils.getCityStateFromZipcode(zipCode)
    if (!place) {
      commonUtils.captureException(`Google geocode API returned empty response for zipcode ${zipCode}`)
      return {}
    }
    // `stateOptions` may lack territories, so a state may not be found.
    const state = stateOptions.find(({ value }) => place.state && value === place.state.value)?.value
    return !inviteToken && serviceArea && !state ? undefined : { city: place.city, state }
  } catch {
    // If the look-up fails, the member fills in city and state.
    return {}
  }
}

function refused(wizard: Wizard, error: ApiError) {
  const loginData = (error.response?.data as { user_client_details?: object[] } | undefined)?.user_client_details?.[0]
  if (loginData) return void openPage('registered_on_client', { loginData })
  const { employee_id_failed, ...others } = refusalsOf(error)
  if (!employee_id_failed) return wizard.refuse(others)
  trackEmployee('match-failed')
  const isAsked = !!wizard.form.fields.employee_id
  if (isAsked) wizard.fieldRefusals.employee_id = employee_id_failed
  // If this page has no field for the employee ID, its refusal shows together with the others.
  const toTell = isAsked ? others : { ...others, employee_id_failed }
  if (Object.keys(toTell).length) return wizard.refuse(toTell)
}

async function checkPerson(wizard: Wizard) {
  const { profileService } = Orvia.services
  const { filledInFor, forms: { personalInfoForm: { zipCode } }, isVelmont, mastercard_idp, noAccessCodeRegistrationFlow: asksForData } = wizard
  wizard.found = { ...wizard.nothingFound(), clientSlug: wizard.found.clientSlug }
  const answer = await (asksForData ? profileService.verifySignupAllowed : profileService.companyCodeCheck)<
    SignupCheckResult | null>(personOf(wizard)) ?? {}
  keep(wizard, answer)
  // With an access code, or if the client knows the address, the ZIP code isn't looked up.
  const isPlaceKnown = !asksForData || wizard.found.isListed || (isVelmont && !mastercard_idp)
  const lookedUp = isPlaceKnown ? {} : await lookUpZipCode(wizard)
  if (!lookedUp) return false
  // After a correction of the name the client may recognise the person, and know another address to fill in.
  const place = [accessCode(wizard), zipCode, answer.address_line_1, answer.city, answer.state].join()
  // In the identity flow the address comes from the identity service.
  if (!mastercard_idp && filledInFor.address !== place) fillInAddress(wizard, { ...answer, ...lookedUp })
  filledInFor.address = place
  return true
}

/** Registers people whom the client accepts without knowing them. Those it knows have to prove who they are. */
function registerOrProve(wizard: Wizard) {
  const { asksForSsn, hasOtherContact } = wizard.found
  return isWelcome(wizard) && !asksForSsn && !hasOtherContact ? register(wizard) : askForProof(wizard)
}

/** Checks whether this person may register, and with which client. */
export async function submitPersonalInfo(wizard: Wizard) {
  if (Orvia.rootScope.isOrvia) trackOnPage('Clicked Next')
  if (!isBirthDateRight(wizard)) return
  await wizard.ask(() => checkPerson(wizard), (isServed) => {
    if (!isServed) wizard.refuse({ zipcode: wizard.serviceArea })
    else if (wizard.flow === 'contactFirst') return registerOrProve(wizard)
    else wizard.changePage()
  }, (error) => refused(wizard, error))
}
