/*
 * Moves a person's data between the identity service and the registration forms. An identity that
 * was found fills the forms, and later a record goes back with either the service's own data or
 * what the forms hold.
 */
import type { Moment } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import { dateOf } from '../wizard/forms'
import type { VerifiedIdentity, Wizard } from '../wizard/useWizard'

const UNKNOWN_GENDER = 'U'
/**
 * Gives an empty string when there is no date.
 */
const iso = (date?: Moment) => date?.format(OV_CONSTANTS.ISO_DATE_FORMAT) ?? ''

/** Reports to the identity service, whose failures don't matter here. */
function send(record: object) {
  // Nobody waits for this call, so a caller can go on or leave the page at once.
  Orvia.services.profileService.saveUserData({ client_name: configConstant.APP_THEME, ...record }).catch(() => {})
}

/**
 * Overwrites what was typed: a value that the service lacks becomes empty instead of keeping the
 * old one. Middle name, gender and passwords aren't touched.
 */
export function updateFormData(wizard: Wizard, identity: VerifiedIdentity): void {
  wizard.userIdentity = identity
  const { addressInfoForm, personalInfoForm, registrationForm } = wizard.forms
  Object.assign(personalInfoForm, {
    firstName: identity.firstName ?? '', lastName: identity.lastName ?? '', zipCode: identity.zipcode ?? '',
    birthDate: dateOf(identity.date_of_birth),
  })
  Object.assign(addressInfoForm, {
    address1: identity.address1 ?? '', address2: identity.address2 ?? '', city: identity.city ?? '',
    state: identity.state,
  })
  // The form keeps the phone as text, whatever type the service sends.
  Object.assign(registrationForm, { phone: String(identity.phoneNumber ?? ''), email: identity.emailAddress ?? '' })
}

/**
 * Sends what the service knew, not later edits in the forms, and does nothing for members who
 * weren't identified.
 */
export function saveConfirmedRegData({ userIdentity: identity }: Wizard): void {
  if (!identity) return
  send({
    first_name: identity.firstName, last_name: identity.lastName, phone: identity.phoneNumber,
    date_of_birth: iso(dateOf(identity.date_of_birth)), address_line_1: identity.address1,
    address_line_2: identity.address2, city: identity.city, state: identity.state, zipcode: identity.zipcode, email: identity.emailAddress,
    ssn: identity.nationalId, gender: UNKNOWN_GENDER,
  })
}

/**
 * Works without an identity as well, and then sends just the form data.
 */
export function saveAbandonedRegData({ forms, userIdentity: identity }: Wizard): void {
  const { addressInfoForm: address, personalInfoForm: person } = forms
  // The identity's block is spread last, so its zip code wins: with 10001 typed and 10002 known,
  // 10002 is sent. Without a known email the block adds nothing.
  send({
    first_name: person.firstName, last_name: person.lastName, phone: String(identity?.phoneNumber ?? ''),
    date_of_birth: iso(person.birthDate as Moment | undefined), address_line_1: address.address1,
    address_line_2: address.address2, city: address.city, state: address.state ?? '', zipcode: person.zipCode,
    gender: person.gender ?? UNKNOWN_GENDER,
    ...identity?.emailAddress && {
      email: identity.emailAddress, ssn: identity.nationalId ?? '', zipcode: identity.zipcode,
    },
  })
}

/**
 * Empties the form objects in place, so whatever holds a reference to them sees the change.
 */
export function clearPersonalInfo(wizard: Wizard): void {
  const { addressInfoForm, personalInfoForm, registrationForm } = wizard.forms
  wizard.userIdentity = undefined
  Object.assign(personalInfoForm, {
    firstName: '', middleName: '', lastName: '', birthDate: undefined, gender: undefined, zipCode: '',
  })
  Object.assign(addressInfoForm, { address1: '', address2: '', city: '', state: undefined })
  Object.assign(registrationForm, { email: '', password: '', confirmPassword: '' })
}
