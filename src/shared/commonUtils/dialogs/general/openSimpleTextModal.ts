/*
 * Opens a dialog with a title, a text and a button, whose label is passed on as `button_text`.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

export interface SimpleText { title: string, body: string, button_text: string }

export const openSimpleTextModal = (title: string, body: string, buttonText: string) =>
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.simpleTextModal, size: 400, windowClass: '',
    resolve: { title, body, button_text: buttonText },
  })
