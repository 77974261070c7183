import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export interface Confirmation { msg: string, yesBtn: string, noBtn: string }

/** Closed means yes, dismissed means no. */
export const confirmationModal = (msg: string, yesBtn: string, noBtn: string) =>
  Orvia.services.modalService.open<void>({
    templateUrl: OV_CONSTANTS.templateUrls.genericConfirmation, size: 'SIZE_400', windowClass: 'animate-bottom',
    resolve: { msg, yesBtn, noBtn } satisfies Confirmation,
  })
