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

/** A current or past plan of the member. */
export interface MemberInsurance extends InsuranceRecord {
  member_plan_id: number
  member_payor_id: number
  archived?: boolean
  is_current_plan?: boolean
  member_payor_archived?: boolean
}
/** A connection made at the insurer's own sign-in page. */
export type PayorOAuthConnection = Omit<InsuranceRecord, 'plan_tier_raw'>
/** `code` lets the platform collect the claims. It is empty if the insurer is connected through a hub (`connection_hub_id`). */
export interface InsurerAnswer { code: string, state: string }

const { endpoints } = OV_CONSTANTS.APIUrls
/**
 * The sign-in begun at an insurer. Its answer only counts with the same `state` (for a hub: the insurer's
 * id) and for the same member. Kept beyond the session, which may end while the insurer's page is open.
 */
const attempt = inTab<{ state: string, member?: string, answer?: InsurerAnswer }>('insurer_sign_in', 'device')
/**
 * Whether the member was asked for a code. Each sign-in at the insurer's
 * portal sends a new code, so a reload or a second tab doesn't sign in again.
 */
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

  // Anybody can open the return address with an answer. So an answer
  // counts only once, and only for the member who began the sign-in here.
  #member = () => this.services.appStorage.get<UserInfo>('user_info')?.uuid
  beginSignIn(state = this.services.commonUtils.getUUID()) {
    attempt.set({ state: decoded(state), member: this.#member() })
    return state
  }
  isOwnSignIn(state = ''): boolean {
    const begun = attempt.get()
    return !!state && decoded(state) === begun?.state && begun.member === this.#member()
  }
  /** Sends on the insurer's answer. If it doesn't get through, it is kept for another try after a reload or a new sign-in. */
  async bringAnswer<Result>(answer: InsurerAnswer, bring: () => Promise<Result>) {
    const begun = this.isOwnSignIn(answer.state) ? attempt.get() : undefined
    if (begun) attempt.remove()
    try {
      return await bring()
    } catch (error) {
      // Keep the answer for another try, unless it was refused. If it may have arrived, keep it only
      // with a code, which works just once: without one, a hub would connect the insurer twice.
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
  /** The demonstration insurer answers with a token, which is then used like the code of other insurers. */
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
  /** Asks the member for the insurer's code, if `answer` says that one was sent. */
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
