import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

const { payor_2FA } = OV_CONSTANTS.APIUrls.endpoints

/** The member's insurers. */
export class PayorService {
  constructor(private services: Services) {}

  /** Hands on the code that the insurer has sent to the member. */
  submitPayorTFA = (memberPayorId: number, body: { tfa_code: string, tfa_data_string?: string }) =>
    this.services.Divurodarez.one(payor_2FA.base, memberPayorId, payor_2FA.submit_code).post(body)
}

declare module '@/core/orvia' {
  interface Services { payorService: PayorService }
}
Orvia.service('payorService', (services) => new PayorService(services))
