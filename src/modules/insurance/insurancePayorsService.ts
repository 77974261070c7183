import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { sameSession } from '@/core/storage/sameSession'
import type { LoginResponse } from '@/modules/login/loginResponse'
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

const { endpoints } = OV_CONSTANTS.APIUrls
const QUENBY_ATTEMPT = 'quenby_sign_in'

/** The member's health insurance plans, and the connections to their insurers. */
export class InsurancePayorsService {
  constructor(private services: Services) {}

  getInsurancePayors = () => this.services.Divurodarez.one(endpoints.insurance_payors_list).get<MemberInsurance[]>()
  getInsurancePlanDetails = (memberPlanId: number) =>
    this.services.Divurodarez.one(endpoints.insurance_payors_list, memberPlanId).get<MemberInsurance>()

  getPayorOAuthConnections = () => this.#connections().get<PayorOAuthConnection[]>()
  createOAuthConnection = (payorId: number) => this.#connections().post({ payor: payorId })
  #connections = () => this.services.Divurodarez.one(endpoints.payor.base, endpoints.payor.oauth_connections).inBackground()

  // The demonstration insurer hands its token to whoever leads here, so only the answer to an own attempt counts, and once.
  beginQuenbySignIn(): string {
    const { appStorage, commonUtils } = this.services
    const attempt = commonUtils.getUUID()
    appStorage.set(QUENBY_ATTEMPT, attempt)
    return attempt
  }
  endQuenbySignIn(attempt?: string): boolean {
    const { appStorage } = this.services
    const isOwn = !!attempt && attempt === appStorage.get(QUENBY_ATTEMPT)
    if (isOwn) appStorage.remove(QUENBY_ATTEMPT)
    return isOwn
  }

  /** Signs the platform in at the insurer's portal, which may ask the member for a code. */
  async scraperLogin() {
    const { commonUtils, Divurodarez, loginService } = this.services
    const isStillHere = sameSession()
    const answer = await Divurodarez.one(endpoints.scraper_login).inBackground()
      .post<Pick<LoginResponse, 'insurance_portal_data'>>().catch(() => undefined)
    const { tfa_status, tfa_data_string, member_payor_id } = answer?.insurance_portal_data ?? {}
    if (!tfa_status || !tfa_data_string || !member_payor_id || !isStillHere()) return
    loginService.setTFADataString(tfa_data_string)
    loginService.setTFAMemberPayor(member_payor_id)
    commonUtils.openInsurance2FAModal(true, true)
  }
}

declare module '@/core/orvia' {
  interface Services { insurancePayorsService: InsurancePayorsService }
}
Orvia.service('insurancePayorsService', (services) => new InsurancePayorsService(services))
forgetWithMember({ keys: [QUENBY_ATTEMPT] })
