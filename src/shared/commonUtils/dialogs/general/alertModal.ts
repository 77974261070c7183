import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export interface Alert { msg: string, btnText: string }

export function alertModal(msg: string, btnText: string): void {
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.genericAlert, size: 'SIZE_400', windowClass: 'animate-bottom',
    resolve: { msg, btnText } satisfies Alert,
  })
}
