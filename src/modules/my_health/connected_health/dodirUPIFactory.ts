import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'

/** Asks members for their consent before they connect a source of health records. */
export class DodirUPIFactory {
  constructor(private services: Services) {}
  /** Null until the platform was asked. */
  medicalSourceApprovalRequired: boolean | null = null

  /** Whether the member may connect a source. Asks for a missing consent. */
  async hasConsent() {
    if (this.medicalSourceApprovalRequired === null) await this.hitMedicalConsentRequiredApi()
    if (!this.medicalSourceApprovalRequired) return true
    const { dodirUPIService, modalService } = this.services
    const hasAgreed = await modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.medicalRecordCollectionConsentModal, size: 'MEDIUM',
    }).result.then(() => true, () => false)
    if (!hasAgreed) return false
    await dodirUPIService.acceptMedicalTerms()
    this.medicalSourceApprovalRequired = false
    return true
  }

  async hitMedicalConsentRequiredApi() {
    const { approval_required } = await this.services.dodirUPIService.medicalRecordConsentRequired()
    this.medicalSourceApprovalRequired = approval_required
  }

  forget() { this.medicalSourceApprovalRequired = null }
}

declare module '@/core/orvia' {
  interface Services { dodirUPIFactory: DodirUPIFactory }
}
Orvia.service('dodirUPIFactory', (services) => new DodirUPIFactory(services))
forgetWithMember({ forget: () => Orvia.services.dodirUPIFactory.forget() })
