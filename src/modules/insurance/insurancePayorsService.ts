import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { LoginResponse } from '@/modules/login/loginResponse'

export class InsurancePayorsService {
  constructor(private services: Services) {}

  /** Signs the platform in at the insurer's portal, which may ask the member for a code. */
  async scraperLogin() {
    const { commonUtils, Divurodarez, loginService } = this.services
    const answer = await Divurodarez.one(OV_CONSTANTS.APIUrls.endpoints.scraper_login)
      .post<Pick<LoginResponse, 'insurance_portal_data'>>().catch(() => undefined)
    const { tfa_status, tfa_data_string, member_payor_id } = answer?.insurance_portal_data ?? {}
    if (!tfa_status || !tfa_data_string || !member_payor_id) return
    loginService.setTFADataString(tfa_data_string)
    loginService.setTFAMemberPayor(member_payor_id)
    commonUtils.openInsurance2FAModal(true, true)
  }
}

declare module '@/core/orvia' {
  interface Services { insurancePayorsService: InsurancePayorsService }
}
Orvia.service('insurancePayorsService', (services) => new InsurancePayorsService(services))
