import type { Moment } from 'moment'
import type { Markup } from '@/core/texts/markup'
import { toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import type { VerifiedIdentity } from './useWizard'

export type RegistrationParams = Partial<Record<
  | 'next' | 'next_param' | 'params' | 'registrationPageId' | 'showAccessCodePage' | 'showPrivacyPage'
  | 'first_name' | 'last_name' | 'date_of_birth' | 'gender' | 'email' | 'phone'
  | 'address_1' | 'address_2' | 'city' | 'zipcode' | 'state' | 'userData' | 'isSSOFlow' | 'isKnown' | 'currentlang', string>> & { identity?: VerifiedIdentity }

/** Parameters that go to the identity check and back. Personal data stays out of addresses. */
export const onTheWay = ({ currentlang, isKnown, isSSOFlow, next, next_param, params }: RegistrationParams) =>
  ({ currentlang, isKnown, isSSOFlow, next, next_param, params })

/** A small picture of the member, and the file that is uploaded once there is an account. */
export interface Photo {
  data: string
  file?: File
  /** Why it won't be uploaded. */
  problem?: string | Markup
}

export interface TermsOfServiceForm {
  checked?: boolean
  clientDetail?: boolean
  clientTerms?: boolean
  orviaDetail?: boolean
  orviaTerms?: boolean
}

export const dateOf = (text?: string): Moment | undefined => {
  const date = toDay(text) ?? moment(text ?? null)
  return date.isValid() ? date : undefined
}

/** Everything that members fill in on their way, kept until the registration ends. */
export const newForms = (known: RegistrationParams) => ({
  accessCodeForm: { code: '' },
  registrationForm: { phone: known.phone ?? '', email: known.email ?? '', password: '', confirmPassword: '' },
  personalInfoForm: {
    image: undefined as Photo | undefined,
    firstName: known.first_name ?? '', middleName: '', lastName: known.last_name ?? '',
    birthDate: dateOf(known.date_of_birth), gender: known.gender as string | number | undefined,
    zipCode: known.zipcode ?? '', certifySamePerson: false,
  },
  addressInfoForm: {
    address1: known.address_1 ?? '', address2: known.address_2 ?? '', city: known.city ?? '',
    state: known.state, zipCode: known.zipcode ?? '',
  },
  ssnVerificationForm: { ssnDigits: '', unsuccessfulAttempts: 0, allowedAttempts: 5 },
  securityVerificationForm: { code: '', unsuccessfulAttempts: 0, allowedAttempts: 5 },
  commitmentForm: { firstName: '', lastName: '', birthDate: '', authorizedOn: '', checked: false },
  isTeamMember: undefined as boolean | undefined,
  employeeID: '',
})
export type RegistrationForms = ReturnType<typeof newForms>
