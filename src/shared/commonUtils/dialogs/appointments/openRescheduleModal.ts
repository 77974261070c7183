/*
 * Shows an information dialog that asks the member to phone in order to reschedule, and hands its
 * modal instance to the caller.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { translate } from '@/core/texts/texts'
import { openInfoModal } from '../general/genericInfoModal'

export function openRescheduleModal(): ModalInstance {
  // The button's handler reads `modal` when it runs, so it must not run before `openInfoModal` has
  // returned.
  const modal: ModalInstance = openInfoModal({
    image: OV_CONSTANTS.images.calendar_img,
    heading: translate('Please call to reschedule'),
    paragraphs: [translate('If you’d like to reschedule, please call your [[company]] provider.')],
    buttons: [
      { id: 'acceptAction', class: 'orvia-btns__primary', text: translate('Got it'), onClick: () => modal.dismiss() },
    ],
  })
  return modal
}
