/*
 * Shows a message with a single button text; callers aren't told when or how the alert ends.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

export interface Alert { msg: string, btnText: string }

export function alertModal(msg: string, btnText: string): void {
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.genericAlert, size: 'SIZE_400', resolve: { msg, btnText },
  })
}
