import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export interface SimpleText { title: string, body: string, button_text: string }

export const openSimpleTextModal = (title: string, body: string, buttonText: string) =>
  Orvia.services.modalService.open<void>({
    templateUrl: OV_CONSTANTS.templateUrls.simpleTextModal, size: 400,
    resolve: { title, body, button_text: buttonText } satisfies SimpleText,
  })
