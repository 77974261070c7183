import { OV_CONSTANTS } from '@/core/constants'
import { latestTarget } from '@/core/guard'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { sameSession } from '@/core/storage/sameSession'
import type { ConnectResult } from './dodirUPIService'

type Callbacks = [onClose: () => void, onFinish: (error: unknown, result: ConnectResult) => void]
/** Of the screen that connects. */
export interface ConnectFlags { ajaxLoading: boolean, apiError: boolean }

/** Health-record sources: whoever hasn't agreed to the collection of their records is asked first. */
export class DodirUPIFactory {
  constructor(private services: Services) {}
  /** Null until the platform was asked. */
  medicalSourceApprovalRequired: boolean | null = null

  connectMedicalSource(onClose: Callbacks[0], onFinish: Callbacks[1], flags: ConnectFlags) {
    if (this.medicalSourceApprovalRequired) return this.#askConsent(onClose, onFinish, flags)
    this.services.dodirUPIService.setFunctionPointers(onClose, onFinish)
    this.services.dodirUPIService.humanConnect('medical')
  }

  /** Asks first whether the member has to agree. */
  async hitMedicalConsentRequiredApi(onClose: Callbacks[0], onFinish: Callbacks[1], flags: ConnectFlags) {
    const answer = await this.#wait(this.services.dodirUPIService.medicalRecordConsentRequired(), flags)
    if (!answer) return
    this.medicalSourceApprovalRequired = answer.approval_required
    this.connectMedicalSource(onClose, onFinish, flags)
  }

  async #askConsent(onClose: Callbacks[0], onFinish: Callbacks[1], flags: ConnectFlags) {
    const { dodirUPIService, modalService } = this.services
    const hasAgreed = await modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.medicalRecordCollectionConsentModal, size: 'SIZE_504', windowClass: 'animate-bottom',
    }).result.then(() => true, () => false)
    if (!hasAgreed || !await this.#wait(dodirUPIService.acceptMedicalTerms().then(() => true), flags)) return
    this.medicalSourceApprovalRequired = false
    this.connectMedicalSource(onClose, onFinish, flags)
  }

  /** Nothing comes back after a failure, or when the member has gone on or changed meanwhile. */
  async #wait<T>(request: Promise<T>, flags: ConnectFlags) {
    const goesOn = sameSession()
    const page = latestTarget
    flags.ajaxLoading = true
    flags.apiError = false
    try {
      const answer = await request
      return goesOn() && latestTarget === page ? answer : undefined
    } catch {
      flags.apiError = true
    } finally {
      flags.ajaxLoading = false
    }
  }

  forget() { this.medicalSourceApprovalRequired = null }
}

declare module '@/core/orvia' {
  interface Services { dodirUPIFactory: DodirUPIFactory }
}
Orvia.service('dodirUPIFactory', (services) => new DodirUPIFactory(services))
forgetWithMember({ forget: () => Orvia.services.dodirUPIFactory.forget() })
