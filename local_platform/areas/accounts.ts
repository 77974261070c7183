import { OV_CONSTANTS } from '@/core/constants'
import type { LoginResponse } from '@/modules/login/loginResponse'
import { guest } from '../members'
import type { SampleMember } from '../members'
import { Refusal, Whole } from '../platform'
import type { Handlers, Platform } from '../platform'
import { decrypted, hashed, isPasswordOf } from '../secrets'
import { ageOf } from '../world'
import { takeBackupCode } from './security'

const { ACCOUNT_VERIFICATION, ONBOARDING_STEPS, PENDRA_PORTAL, TWILIO_STATUS_MAPPING } = OV_CONSTANTS
const CODE = '123456'

/** The id comes from the member's place in the list, which never changes. */
export const idOf = ({ members }: Platform, member: SampleMember) => 1_000 + members.indexOf(member)

/** Email addresses are kept in lower case. Some children have none. */
const isSameAddress = (known: string, sent: unknown) => !!known && known === String(sent).toLowerCase()
/** Whether another member has this email address. All that begin with "taken@" count as taken. */
export const isTaken = ({ members }: Platform, email: unknown, by?: SampleMember) =>
  String(email).startsWith('taken@') || members.some((one) => one !== by && isSameAddress(one.email, email))

/** Starts a session. The answer has the token in `data` and beside it. */
export function signedIn(
  platform: Platform, member: SampleMember, more: Partial<LoginResponse> & Record<string, unknown> = {}, helper?: SampleMember,
) {
  const auth_token = platform.signIn(member, helper)
  const data: LoginResponse = {
    auth_token, username: member.name, member_id: idOf(platform, member), email: member.email,
    first_name: member.first_name, last_name: member.last_name, date_of_birth: member.date_of_birth,
    age: ageOf(member), language: member.language ?? 'en',
    // `human_api_email` holds the member's name: email addresses may be missing, or change.
    human_api_public_token: '', human_api_email: member.name, is_plan_active: true, is_original_user: !helper, accepted_terms: true,
    onboarding_step_completed: ONBOARDING_STEPS.MAIN_MENU_INTRO_COMPLETED, insurance_portal_data: {},
    ...member.session, ...more,
  }
  return new Whole({ auth_token, data })
}

/** The member whom a link's token signs in. Rosa registers through the patient portal. */
const LINKED: Record<string, string | undefined> = {
  'jwt-ok': 'ada', 'jwt-saml': 'saml', 'jwt-2fa': 'app', 'jwt-rosa': 'rosa.plain',
}

const pending = (platform: Platform) => (platform.kept.secondSteps ??= new Map()) as Map<string, SampleMember>

function askForCode(platform: Platform, member: SampleMember) {
  const uid = crypto.randomUUID()
  pending(platform).set(uid, member)
  const answer = { uid, validation_token: 'v-1', insurance_portal_data: {}, ...member.secondStep }
  // The next try works, as if the member had subscribed to text messages again.
  if (answer.sms_status === TWILIO_STATUS_MAPPING.UNSUBSCRIBE_FROM_TWILIO) {
    member.secondStep = { ...member.secondStep, sms_status: TWILIO_STATUS_MAPPING.SMS_SENT }
  }
  return answer
}

function refuse({ refusal }: SampleMember, isCorrected: boolean) {
  if (refusal && !(refusal.once && isCorrected)) throw new Refusal(refusal.status, refusal.body)
}

/** Checks a link that was sent by e-mail. The token "ok" is good for one use. */
function checkLink(platform: Platform, { uid, token }: Record<string, unknown>) {
  const used = (platform.kept.usedLinks ??= new Set()) as Set<string>
  if (token === 'removed') throw new Refusal(400, { token: [ACCOUNT_VERIFICATION.USER_DELETE_MESSAGE] })
  if (token !== 'ok' || used.has(`${String(uid)}/ok`)) throw new Refusal(400, {})
  return () => used.add(`${String(uid)}/ok`)
}

export const accounts: Handlers = {
  login: {
    POST: ({ body, headers, platform }) => {
      const member = platform.members.find(({ email }) => isSameAddress(email, body.username))
      // Pendra only: the password arrives encrypted, not hashed.
      const password = headers['app-portal'] === PENDRA_PORTAL ? hashed(decrypted(body.password) ?? '') : body.password
      const proven = member && (body.touch_id ? body.touch_id === member.touchId : isPasswordOf(member, password))
      if (!proven) throw new Refusal(400, {})
      const data = body.register_data as Record<string, unknown> | undefined
      refuse(member, !!data)
      if (data && JSON.stringify(data).includes('"00000"')) {
        throw new Refusal(400, { registration_data_error: [{ non_field_errors: ['Invalid address'] }] })
      }
      if (data) delete member.refusal
      return member.secondStep ? askForCode(platform, member) : signedIn(platform, member)
    },
  },
  two_factor_auth: {
    POST: ({ body, platform }) => {
      const member = pending(platform).get(String(body.uid))
      const isRight = !!member && (body.totp === CODE || takeBackupCode(platform, member, body.totp))
      if (!isRight) throw new Refusal(400, { totp: ['The code is not right. Please try again.'] })
      pending(platform).delete(String(body.uid))
      return signedIn(platform, member)
    },
  },
  jwtLogin: {
    POST: ({ body, platform }) => {
      const name = LINKED[String(body.jwt_token)]
      const member = platform.members.find((one) => one.name === name)
      if (!member) throw new Refusal(400, {})
      return member.secondStep ? askForCode(platform, member) : signedIn(platform, member)
    },
  },
  guest_login: {
    POST: ({ platform }) => signedIn(platform, guest(), { is_guest_user: true, is_original_user: false }),
  },
  /** The token for the token service. Here it is an ordinary session token. */
  user_jwt_token: { GET: ({ helper, member, platform }) => ({ jwt_token: platform.signIn(member, helper) }) },
  recaptcha_verification: { POST: ({ body }) => ({ success: !!body.token }) },
  logout: {
    GET: ({ headers, platform }) => { platform.tokens.delete(headers.authorization?.replace(/^Token /, '') ?? '') },
  },
  touch_id_add: { POST: ({ body, member }) => { member.touchId = String(body.touch_id) } },
  touch_id_delete: { DELETE: ({ member }) => { delete member.touchId } },
  validate_password: {
    POST: ({ body, member }) => { if (!isPasswordOf(member, body.password)) throw new Refusal(400, { password: ['Wrong password.'] }) },
  },
  user_device_registration: { POST: () => ({}) },
  check_app_status: { GET: () => ({}) },

  forgot_password: {
    POST: ({ body }) => { if (String(body.email).startsWith('bad@')) throw new Refusal(400, { email: ['Unknown email.'] }) },
  },
  reset_confirm_user: { POST: ({ body, platform }) => { checkLink(platform, body) } },
  reset_password: {
    POST: ({ body, platform }) => {
      checkLink(platform, body)()
      // The sample link belongs to Ada.
      platform.setPassword(platform.members[0]!, body.new_password1)
    },
  },
  validate_common_password: {
    POST: async ({ body }) => {
      const password = decrypted(body.password)
      if (password === 'Slow0ne!pass') await new Promise((done) => setTimeout(done, 3_000))
      if (password === 'Passw0rd!') throw new Refusal(400, { password: ['This password is too common.'] })
    },
  },

  member_account_verify: {
    POST: ({ body, platform }) => {
      checkLink(platform, body)()
      // The sample link belongs to Clara, who can't sign in until she has opened it.
      delete platform.members.find(({ name }) => name === 'claim')!.refusal
    },
  },
  member_account_token_verify: { GET: ({ query, platform }) => { checkLink(platform, query) } },
  member_account_delete: { DELETE: ({ body, query, platform }) => { checkLink(platform, { ...query, ...body })() } },
  send_verification_email: { POST: () => ({}) },
  validate_email: {
    POST: ({ body, member, platform }) => {
      if (isTaken(platform, body.email, member)) throw new Refusal(400, { data: { email: ['This email is taken.'] } })
    },
  },
}
