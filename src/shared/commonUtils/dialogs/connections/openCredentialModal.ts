import { OV_CONSTANTS } from '@/core/constants'
import { asyncModal } from '../queue/asyncModal'

export interface PortalToOpen {
  providerId?: number
  doctorName?: string
  portalName?: string
  isSinglePortalCredential?: boolean
  /** The portal has refused the credentials that the member gave. */
  retry?: boolean
  isFacility?: boolean
  isLab?: boolean
  /** The portal is known, so that only its credentials are missing. */
  portalAttached?: boolean
}

/** Opens the dialog that leads members to enter their credentials for a portal. */
export function openCredentialModal(
  providerId?: number, doctorName?: string, portalName?: string, isSinglePortalCredential?: boolean, retry?: boolean,
  isFacility?: boolean, isLab?: boolean, portalAttached?: boolean,
): void {
  void asyncModal({
    templateUrl: OV_CONSTANTS.templateUrls.startPortalCredentialsFlowModal, controller: 'startPortalCredentialsModalCtrl',
    resolve: {
      providerId, doctorName, portalName, isSinglePortalCredential, retry, isFacility, isLab, portalAttached,
    },
  })
}
