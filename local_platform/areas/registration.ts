/*
 * Answers sign-up requests, from access code and personal details to the finished account, with
 * results picked by the input itself: a last name, the start of an email address or the end of a
 * phone number chooses the case. A handler returns its reply or throws a Refusal through refuse,
 * which stops the steps after it. The checks along the way store no progress. Only register adds
 * to the shared platform.members, reached directly or through a right two-factor code, and
 * terms_conditions later changes flags on the member.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { VerifiedIdentity } from '@/modules/registration/wizard/useWizard'
import { guest, nothingYet } from '../members'
import type { SampleMember } from '../members'
import { Refusal, wordFor } from '../platform'
import type { Handler, Handlers, Platform } from '../platform'
import { home, newcomer } from '../world'
import { isTaken, signedIn } from './accounts'

const { ACCOUNT_BLOCKED_ERROR_MESSAGE, EMAIl_TFA_STATUS, TWILIO_STATUS_MAPPING } = OV_CONSTANTS
/**
 * Accepted by both the two-factor step and verifySMSOtp, which compare strictly, so a number
 * instead of a string doesn't match.
 */
const CODE = '123456'
/**
 * The return type never lets this stand in ternaries and return statements without widening their
 * result type.
 */
const refuse = (body: unknown, status = 400): never => { throw new Refusal(status, body) }

/**
 * state_options lists the entries in the order written here, so moving one also moves it in the
 * reply.
 */
export const STATES: Record<string, string> = {
  AL: 'Alabama', AK: 'Alaska', AZ: 'Arizona', AR: 'Arkansas', CA: 'California', CO: 'Colorado', CT: 'Connecticut',
  DE: 'Delaware', DC: 'District of Columbia', FL: 'Florida', GA: 'Georgia', HI: 'Hawaii', ID: 'Idaho', IL: 'Illinois',
  IN: 'Indiana', IA: 'Iowa', KS: 'Kansas', KY: 'Kentucky', LA: 'Louisiana', ME: 'Maine', MD: 'Maryland',
  MA: 'Massachusetts', MI: 'Michigan', MN: 'Minnesota', MS: 'Mississippi', MO: 'Missouri', MT: 'Montana',
  NE: 'Nebraska', NV: 'Nevada', NH: 'New Hampshire', NJ: 'New Jersey', NM: 'New Mexico', NY: 'New York', NC: 'North Carolina',
  ND: 'North Dakota', OH: 'Ohio', OK: 'Oklahoma', OR: 'Oregon', PA: 'Pennsylvania', RI: 'Rhode Island',
  SC: 'South Carolina', SD: 'South Dakota', TN: 'Tennessee', TX: 'Texas', UT: 'Utah', VT: 'Vermont', VA: 'Virginia',
  WA: 'Washington', WV: 'West Virginia', WI: 'Wisconsin', WY: 'Wyoming',
}

const GENDERS = { F: 'Female', M: 'Male', U: 'Prefer not to say' }
const IN_SPANISH = { 'Prefer not to say': 'Prefiero no decirlo' }

/**
 * The address comes from home, not from the person passed in. userIdentities returns this for a
 * number that ends in newcomer's phone, so a country prefix before it still matches.
 */
export const identityOf = ({ first_name, last_name, date_of_birth, email, phone }: typeof newcomer): VerifiedIdentity => ({
  firstName: first_name, lastName: last_name, date_of_birth, emailAddress: email, phoneNumber: phone,
  address1: home.address_line_1, city: home.city, state: home.state, zipcode: home.zipcode,
})

/**
 * Shared by verify_signup_allowed and client_code_check, so a new case shows up in both. The last
 * name is compared without regard to case, and a missing one becomes the text 'undefined', which
 * lands in the default case.
 */
function foundUnder(lastName: unknown) {
  const found = {
    client_slug: 'orvia', is_limited_account: false, allow_open_registration: false, ssn_verification_enabled: false,
  }
  const address = {
    address_line_1: '12 Cedar Lane', address_line_2: '', city: 'Birmingham', state: 'AL', zipcode: '35203',
  }
  switch (String(lastName).toLowerCase()) {
    case 'plain': return { ...found, ...address, allow_open_registration: true }
    case 'alt': return { ...found, ...address, alternate_email: 'work@sample.test', phone: '2025550173' }
    case 'ssn': return { ...found, ...address, ssn_verification_enabled: true }
    case 'limit': return { ...found, is_limited_account: true }
    // An empty object rather than a refusal: the request succeeds, but without client_slug or any
    // of the flags.
    case 'none': return {}
    case 'young': return refuse({ date_of_birth: ['You must be at least 18 years old to register.'] })
    case 'emp': return refuse({ employee_id_failed: ['We could not find this employee ID.'] })
    case 'other': return refuse({ user_client_details: [{
      source: 'pendra', webapp_domain: 'https://members.pendra.example', app_store_url: 'https://apps.example/pendra',
      play_store_url: 'https://play.example/pendra',
    }] })
    // Differs from 'plain' only in having no address.
    default: return { ...found, allow_open_registration: true }
  }
}

/**
 * Replies with nothing when the address is accepted. Only the string '00000' is refused, whatever
 * the other address fields hold.
 */
function checkAddress({ zipcode }: Record<string, unknown>) {
  if (zipcode === '00000') refuse({ non_field_errors: ['We could not find this address.'] })
}

/** What a new account still has to do, by the start of its email address. */
const asks = (email: string) => ({
  display_commitment_form: email.startsWith('both'),
  display_share_data_with_client_toggle: /^(both|share)/.test(email),
  is_mychart_integration_enabled: false,
  client_mychart_integration_request_url: '',
})

/**
 * Sent under user.email by register but directly under email by onboarding_first_page_validate,
 * matching the shape of each request.
 */
const TAKEN = ['This email is already registered.']

/** Records are kept by the member's name, so it has to be unique. */
function nameFor({ members }: Platform, email: string) {
  const [start = ''] = email.split('@')
  return [guest(), ...members].some(({ name }) => name === start) ? email : start
}

interface NewMember extends Pick<MemberProfile, 'address_line_1' | 'address_line_2' | 'city' | 'state' | 'zipcode'> {
  user: Record<'email' | 'password' | 'first_name' | 'middle_name' | 'last_name' | 'date_of_birth' | 'gender' | 'phone' | 'language', string>
}

const register: Handler = ({ body, platform }) => {
  // The fields may come wrapped in registration_data or lie directly in the body. The cast checks
  // nothing at run time, so a body without user fails on the next line.
  const { address_line_1, address_line_2, city, state, user, zipcode } = (body.registration_data ?? body) as unknown as NewMember
  // Lower-cased first, so that the prefix tests, the search for a taken address and the stored
  // record all use the same spelling.
  const email = user.email.toLowerCase()
  // Both refusals come before the member is built, so a refused request leaves the list of members
  // as it was.
  if (email.startsWith('dup') || isTaken(platform, email)) refuse({ user: { email: TAKEN } })
  if (email.startsWith('shut')) {
    refuse({ detail: 'Registration is closed for this client.' }, OV_CONSTANTS.settings.FORBIDDEN_CODE)
  }
  const member: SampleMember = {
    name: nameFor(platform, email), email, password: '', passwordHash: user.password,
    first_name: user.first_name, middle_name: user.middle_name, last_name: user.last_name, date_of_birth: user.date_of_birth,
    gender: user.gender === 'M' ? 'Male' : user.gender === 'U' ? 'Unknown' : 'Female', phone: user.phone, language: user.language,
    profile: { address_line_1, address_line_2, city, state, zipcode }, ...nothingYet, todos: 'all',
    session: { accepted_terms: false, onboarding_step_completed: OV_CONSTANTS.ONBOARDING_STEPS.NOT_STARTED },
  }
  platform.members.push(member)
  return signedIn(platform, member, asks(email))
}

export const registration: Handlers = {
  state_options: { GET: () => Object.entries(STATES).map(([value, display_text]) => ({ value, display_text })) },
  gender_choices: {
    GET: (asked) => Object.entries(GENDERS).map(([id, text]) => ({ id, display_text: wordFor(asked, text, IN_SPANISH) })),
  },
  reg_code_check: {
    POST: ({ body }) => {
      // Upper-cased first, so 'code1' works like 'CODE1'. DETAIL1 returns a person's details,
      // while CODE1 and INV1 are accepted with an empty reply.
      const code = String(body.registration_code).toUpperCase()
      if (code === 'DETAIL1') {
        return { details: { ...newcomer, middle_name: '', profile_pic: '' } }
      }
      return ['CODE1', 'INV1'].includes(code) ? {} : refuse({ registration_code: ['This access code is not valid.'] })
    },
  },
  verify_signup_allowed: { POST: ({ body }) => foundUnder(body.last_name) },
  client_code_check: { POST: ({ body }) => foundUnder(body.last_name) },
  validate_address: { POST: ({ body }) => checkAddress(body) },
  onboarding_first_page_validate: {
    POST: ({ body, platform }) => {
      const email = String(body.email)
      if (isTaken(platform, email)) refuse({ email: TAKEN })
      if (email.startsWith('blocked@')) refuse({ email: [ACCOUNT_BLOCKED_ERROR_MESSAGE] })
    },
  },
  verify_ssn: { POST: ({ body }) => { if (body.ssn_code !== '0123') refuse({ ssn_code: ['Numbers do not match.'] }) } },
  two_factor_generation_registration: {
    POST: ({ body }) => {
      const phone = String(body.phone ?? '')
      // The phone number is looked at before the email: one ending in 1 or 2 decides the status
      // even if the address starts with 'unsent'. A failed delivery is reported in status, not as
      // a refusal.
      const status = phone.endsWith('1') ? TWILIO_STATUS_MAPPING.DND_FROM_PROVIDER
        : phone.endsWith('2') ? TWILIO_STATUS_MAPPING.UNSUBSCRIBE_FROM_TWILIO
          : String(body.email).startsWith('unsent') ? EMAIl_TFA_STATUS.EMAIl_NOT_SENT : TWILIO_STATUS_MAPPING.SMS_SENT
      return { uid: crypto.randomUUID(), validation_token: 'v-1', status }
    },
  },
  two_factor_authentication_registration: {
    // A right code creates the account in the same request, so the body must carry the
    // registration data along with totp.
    POST: (asked) => asked.body.totp === CODE
      ? register(asked) : refuse({ totp: ['The code is not right. Please try again.'] }),
  },
  register: { POST: register },
  registration_post_processing: { POST: () => ({ health_journey_id: 12 }) },
  terms_conditions: {
    POST: ({ body, member }) => {
      // One request accepts one kind of terms: the client's, kept in the profile, or the general
      // ones, kept in the session.
      if (body.accept_client_tos) member.profile.accepted_client_terms = true
      else member.session.accepted_terms = true
      delete member.profile.accept_new_terms
    },
  },
  sendSMSRequest: { POST: () => ({ transactionId: 't-1', otpId: 'o-1' }) },
  verifySMSOtp: {
    // A wrong code is a normal reply here, so callers have to read responseCode instead of waiting
    // for an error.
    POST: ({ body }) => body.code === CODE
      ? { responseCode: 'SUCCESS' } : { responseCode: 'FAILURE', responseMessage: OV_CONSTANTS.MASTERCARD.WRONG_OTP },
  },
  userIdentities: { POST: ({ body }) => String(body.phoneNumber).endsWith(newcomer.phone) ? [identityOf(newcomer)] : [] },
  saveUserData: { POST: () => ({}) },
}
