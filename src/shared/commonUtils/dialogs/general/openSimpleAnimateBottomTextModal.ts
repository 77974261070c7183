import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export interface Paragraphs { titleText: string, bodyTextList: string[], okButtonText: string }

export const openSimpleAnimateBottomTextModal = (titleText: string, bodyTextList: string[], okButtonText: string) =>
  Orvia.services.modalService.open<void>({
    templateUrl: OV_CONSTANTS.templateUrls.simpleAnimateBottomTextModal, windowClass: 'animate-bottom',
    resolve: { titleText, bodyTextList, okButtonText } satisfies Paragraphs,
  })
