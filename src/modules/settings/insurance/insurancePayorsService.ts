import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { recordsOf } from '@/core/rest/recordsOf'
import { isLost } from '@/core/sending/sending'
import { sameSession } from '@/core/storage/sameSession'
import { inBrowser, inTab } from '@/core/storage/stored'
import type { LoginResponse } from '@/modules/login/loginResponse'
import { decoded } from '@/shared/commonUtils/navigation/queryString'
import type { InsuranceRecord } from '@/shared/Insurance_card/insurance_card.vue'

/** A plan of the member's, current or past. */
export interface MemberInsurance extends InsuranceRecord {
  member_plan_id: number
  member_payor_id: number
  archived?: boolean
  is_current_plan?: boolean
  member_payor_archived?: boolean
}
/** Made at the insurer's own sign-in page. */
export type PayorOAuthConnection = Omit<InsuranceRecord, 'plan_tier_raw'>
/** With the code, the platform may collect the claims. A hub's is empty. */
export interface InsurerAnswer { code: string, state: string }

const { endpoints } = OV_CONSTANTS.APIUrls
/**
 * What the insurer has to bring back to this member: the state of its address, or for a hub the insurer's id. The session may
 * end at the insurer's page, or with the answer on its way, and the member signs in once more.
 */
const attempt = inTab<{ state: string, member?: string, answer?: InsurerAnswer }>('insurer_sign_in', 'device')
/** Each sign-in at the portal sends the member another code, so that a reload or a second tab begins none. */
const codeAsked = inBrowser<boolean>('insurer_code_asked', 'signedIn')

/** The member's health insurance plans, and the connections to their insurers. */
export class InsurancePayorsService {
  constructor(private services: Services) {}

  getInsurancePayors = () => this.services.Divurodarez.one(endpoints.insurance_payors_list).get<MemberInsurance[]>().then(recordsOf)
  getInsurancePlanDetails = (memberPlanId: number) =>
    this.services.Divurodarez.one(endpoints.insurance_payors_list, memberPlanId).get<MemberInsurance>()

  getPayorOAuthConnections = () => this.#connections().get<PayorOAuthConnection[]>().then(recordsOf)
  createOAuthConnection = (payorId: number) => this.#connections().post({ payor: payorId })
  #connections = () => this.services.Divurodarez.one(endpoints.payor.base, endpoints.payor.oauth_connections).inBackground()

  // An insurer's page hands its answer to whoever leads here, so only the answer to an own attempt counts, and once.
  #member = () => this.services.appStorage.get<UserInfo>('user_info')?.uuid
  beginSignIn(state = this.services.commonUtils.getUUID()) {
    attempt.set({ state: decoded(state), member: this.#member() })
    return state
  }
  isOwnSignIn(state = ''): boolean {
    const begun = attempt.get()
    return !!state && decoded(state) === begun?.state && begun.member === this.#member()
  }
  /** What doesn't get through counts once more, for whoever loads the page anew or has to sign in here again first. */
  async bringAnswer<Result>(answer: InsurerAnswer, bring: () => Promise<Result>) {
    const begun = this.isOwnSignIn(answer.state) ? attempt.get() : undefined
    if (begun) attempt.remove()
    try {
      return await bring()
    } catch (error) {
      // What is refused stays so. A code serves once, but a hub's insurer would be connected twice.
      const { status } = error as ApiError
      const mayRepeat = status !== OV_CONSTANTS.settings.BAD_REQUEST && (!!answer.code || !isLost(error as ApiError))
      if (begun && mayRepeat && !attempt.get()) attempt.set({ ...begun, answer })
      throw error
    }
  }
  keptAnswer() {
    const { answer } = attempt.get() ?? {}
    return this.isOwnSignIn(answer?.state) ? answer : undefined
  }
  /** The demonstration insurer answers with a token, which goes on like the code of any other. */
  takeQuenbyToken({ access_token, state }: Record<string, string>) {
    if (!access_token || !this.isOwnSignIn(state)) return
    return { code: access_token, state: this.beginSignIn(JSON.stringify({ payor_slug: OV_CONSTANTS.QUENBY_PAYOR_SLUG })) }
  }

  /** Signs the platform in at the insurer's portal, which may ask the member for a code. */
  async scraperLogin() {
    if (codeAsked.get()) return
    const answer = await this.services.Divurodarez.one(endpoints.scraper_login).inBackground()
      .post<Pick<LoginResponse, 'insurance_portal_data'>>().catch(() => undefined)
    const { tfa_status, tfa_data_string, member_payor_id } = answer?.insurance_portal_data ?? {}
    if (tfa_status && tfa_data_string && member_payor_id) await this.askForCode({ tfa_status, tfa_data_string, member_payor_id })
  }
  /** Once the insurer has sent the member a code, if it has. */
  async askForCode(answer: LoginResponse['insurance_portal_data'] | null, backdrop?: 'static') {
    const { commonUtils, loginService } = this.services
    const { member_payor_id, tfa_data_string, tfa_status } = answer ?? {}
    const isStillHere = sameSession()
    if (tfa_data_string && member_payor_id) {
      loginService.setTFADataString(tfa_data_string)
      loginService.setTFAMemberPayor(member_payor_id)
    }
    await commonUtils.openInsurance2FAModal(tfa_status, true, backdrop)?.result.catch(() => {})
    if (tfa_status && isStillHere()) codeAsked.set(true)
  }
}

declare module '@/core/orvia' {
  interface Services { insurancePayorsService: InsurancePayorsService }
}
Orvia.service('insurancePayorsService', (services) => new InsurancePayorsService(services))
