/*
 * Opens a text dialog with a title, a list of body texts and one button.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'

/**
 * The function below fills only the title, the body and the button text; the optional fields stay
 * undefined for its dialogs.
 */
export interface Paragraphs {
  titleText: string
  bodyTextList: (string | Markup)[]
  bulletPoints?: (string | Markup)[]
  bodyTextListBelow?: (string | Markup)[]
  okButtonText: string
  okEvent?: string
  crossEvent?: string
}

export const openSimpleAnimateBottomTextModal = (titleText: string, bodyTextList: string[], okButtonText: string) =>
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.simpleAnimateBottomTextModal,
    resolve: { titleText, bodyTextList, okButtonText },
  })
