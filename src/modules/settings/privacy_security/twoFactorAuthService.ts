import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

export interface TwoFactorStatus {
  /** "True" or "false", in upper or lower case. */
  status?: string
  /** The authenticator app by its name; anything else means text messages. */
  two_factor_auth_type?: string
}
const is = (text: string | undefined, expected: string) => text?.toLowerCase() === expected
export function switchesOf({ status, two_factor_auth_type }: TwoFactorStatus = {}) {
  const isOn = is(status, 'true')
  return { isOn, isByApp: isOn && is(two_factor_auth_type, 'google authenticator') }
}
export interface TwoFactorCodeRequestAnswer {
  /** Address of the QR code for the authenticator app. */
  totp_url?: string
  /** One of `TWILIO_STATUS_MAPPING`; any other means that no message went out. */
  sms_status?: string
}
export interface BackupCode { code: string }

const { endpoints } = OV_CONSTANTS.APIUrls

export class TwoFactorAuthService {
  constructor(private services: Services) {}
  #one = (path: string) => this.services.Divurodarez.one(path)

  get2FAStatus = () => this.#one(endpoints.two_factor_status).inBackground().get<TwoFactorStatus>()
  get2FABackupCodes = () => this.#one(endpoints.two_factor_backup_codes).inBackground().get<BackupCode[]>()

  enableTwoFactorAuth = (method: number) =>
    this.#one(endpoints.two_factor_enable).post<TwoFactorCodeRequestAnswer>({ two_factor_auth: method })
  verifyTwoFactorAuth = (body: { two_factor_auth: number, totp: string }) =>
    this.#one(endpoints.two_factor_enable_verify).post(body)
  disableTwoFactorAuth = () => this.#one(endpoints.two_factor_disable).post<TwoFactorCodeRequestAnswer>({})
  verifyDisableTwoFactorAuth = (body: { totp: string }) => this.#one(endpoints.two_factor_disable_verify).post(body)
}

declare module '@/core/orvia' {
  interface Services { twoFactorAuthService: TwoFactorAuthService }
}
Orvia.service('twoFactorAuthService', (services) => new TwoFactorAuthService(services))
