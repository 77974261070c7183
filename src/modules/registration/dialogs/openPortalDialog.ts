import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Wizard } from '../wizard/useWizard'

/** The portal knows its patients, and sends them back with what it knows. */
export function openPortalDialog({ params: { next, params } }: Wizard) {
  const { loginFactory, modalService } = Orvia.services
  modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.ssoLoginModal,
  }).result.then(() => loginFactory.patientPortalLogin(next, params), () => {})
}
