import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Says that vaccinations are booked by phone. */
export function openGiveUsACallModal(): void {
  Orvia.services.modalService.open({ templateUrl: OV_CONSTANTS.templateUrls.callToBookVaccineModal })
}
