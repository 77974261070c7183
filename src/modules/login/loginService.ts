/*
 * Sends the second step of sign-in and the device registration to the platform, and checks the
 * record and referrer of an administrator's hand-over. It also keeps an insurer's two-factor data
 * in memory between the setters and getters, until the member is forgotten.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import type { LoginResponse } from './loginResponse'

const { endpoints } = OV_CONSTANTS.APIUrls
/**
 * Keys that a handed-over record must have. Only their presence counts: `member_id: null` passes,
 * a record without `member_id` doesn't.
 */
const REQUIRED = [
  'age', 'auth_token', 'email', 'human_api_email', 'human_api_public_token', 'first_name', 'last_name', 'language',
  'insurance_portal_data', 'member_id',
]

/** The second step of signing in, and the hand-over from an administrator. */
export class LoginService {
  constructor(private services: Services) {}
  #insurance: { dataString?: string, memberPayor?: number } = {}

  twoFactorLogin = (body: { uid: string, validation_token: string, totp: string, session_index?: string }) =>
    this.services.Divurodarez.one(endpoints.two_factor_auth).post<LoginResponse>(body)
  registerUserDevice = (device: object) =>
    this.services.Divurodarez.one(endpoints.user_device_registration).post({ ...device, is_one_signal: true })

  // For the dialog that asks for an insurer's two-factor code.
  setTFADataString(value: string) { this.#insurance.dataString = value }
  /**
   * Undefined until the setter has run, and again after `forgetTFAData`.
   */
  getTFADataString = () => this.#insurance.dataString
  setTFAMemberPayor(id: number) { this.#insurance.memberPayor = id }
  getTFAMemberPayor = () => this.#insurance.memberPayor
  forgetTFAData() { this.#insurance = {} }

  /** The record that an administrator's page hands over, or false when a part of it is missing. */
  validateLoginData(text: string): LoginResponse | false {
    // The check returns the decoded record itself, with any further keys it has, and does not look
    // at the types of its values.
    const record: Record<string, unknown> = this.services.commonUtils.decodeParams(text)
    return REQUIRED.every((key) => key in record) && record as unknown as LoginResponse
  }

  /**
   * The whole address has to match, path included: a referrer that gives only the origin is
   * refused, as is an empty one.
   */
  isValidReferrer = () => document.referrer
    === (configConstant.REFERRER_DOMAIN || configConstant.BASE_API_URL) + endpoints.admin_user_impersonate
}

declare module '@/core/orvia' {
  interface Services { loginService: LoginService }
}
Orvia.service('loginService', (services) => new LoginService(services))
// The service is looked up when the member is forgotten, not when this module loads.
forgetWithMember({ forget: () => Orvia.services.loginService.forgetTFAData() })
