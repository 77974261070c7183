/*
 * Each method sends one request to a member account endpoint and hands back the promise of the
 * call. What comes from an e-mailed link, a uid with its token, goes out through forEverybody, as
 * the link itself names the member. The other two calls take a plain body and leave out that step.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

export interface AccountLink { uid: string, token: string }

const { endpoints } = OV_CONSTANTS.APIUrls

/** The calls behind the links that the platform sends by e-mail. */
export class AccountAccessService {
  constructor(private services: Services) {}
  #one = (path: string) => this.services.Divurodarez.one(path)

  verifyAccount = (link: AccountLink) => this.#one(endpoints.member_account_verify).forEverybody().post(link)
  verifyUserToken = (link: AccountLink) => this.#one(endpoints.member_account_token_verify).forEverybody().inBackground().get(link)
  /**
   * The empty object fills the first argument of remove, so that the link arrives as the second.
   */
  deleteAccount = (link: AccountLink) => this.#one(endpoints.member_account_delete).forEverybody()
    .withHeaders({ 'Content-Type': 'application/json' }).remove({}, link)
  sendVerificationEmail = (body: { email: string }) => this.#one(endpoints.send_verification_email).post(body)
  verifyRegistrationCode = (body: { registration_code: string }) => this.#one(endpoints.reg_code_check).post(body)
}

declare module '@/core/orvia' {
  interface Services { accountAccessService: AccountAccessService }
}
Orvia.service('accountAccessService', (services) => new AccountAccessService(services))
