/*
 * Opens a question with the caller's own texts for both answers and returns the modal instance,
 * whose outcome is the answer.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

export interface Confirmation { msg: string, yesBtn: string, noBtn: string }

/** Closed means yes, dismissed means no. */
export const confirmationModal = (msg: string, yesBtn: string, noBtn: string) =>
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.genericConfirmation, size: 'SIZE_400',
    resolve: { msg, yesBtn, noBtn },
  })
