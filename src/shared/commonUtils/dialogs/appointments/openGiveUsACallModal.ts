import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Vaccinations are booked by telephone. */
export function openGiveUsACallModal(): void {
  Orvia.services.modalService.open({ templateUrl: OV_CONSTANTS.templateUrls.callToBookVaccineModal })
}
