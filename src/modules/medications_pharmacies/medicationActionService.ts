import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

const { templateUrls } = OV_CONSTANTS
export type RefillOutcome = 'MEMBER_PHARMACEUTICAL_MARKED_HISTORICAL' | 'REFILL_REPORTED'

/** Opens the dialogs for a medicine that runs out. */
export class MedicationActionService {
  constructor(private services: Services) {}
  readonly STATES = {
    MEMBER_PHARMACEUTICAL_MARKED_HISTORICAL: 'MEMBER_PHARMACEUTICAL_MARKED_HISTORICAL', REFILL_REPORTED: 'REFILL_REPORTED',
  } as const

  /** `result` resolves only after a change. */
  openMedicationRefillModal = (memberPharmaceuticalId: number, name: string) => this.services.modalService.open({
    templateUrl: templateUrls.medicationRefillModal, controller: 'MedicationRefillModalCtrl', size: 'SIZE_400',
    resolve: { data: { name, memberPharmaceuticalId } },
  })
  refillPrescription = this.openMedicationRefillModal

  openAddRefillModal = (memberPharmaceuticalId: number) => this.services.modalService.open({
    templateUrl: templateUrls.addMedicationRefillModal, controller: 'AddRefillModalCtrl', size: 'SIZE_400', backdrop: 'static',
    resolve: { memberPharmaceuticalId },
  })
}

declare module '@/core/orvia' {
  interface Services { medicationActionService: MedicationActionService }
}
Orvia.service('medicationActionService', (services) => new MedicationActionService(services))
