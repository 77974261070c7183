/*
 * Tells the member that the chosen time is gone and offers one button, which runs the caller's
 * callback for the slots and closes the modal. The open modal is also returned, so the caller can
 * act on it.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { translate } from '@/core/texts/texts'
import { openInfoModal } from '../general/genericInfoModal'
import type { InfoModalContent } from '../general/genericInfoModal'

interface TakenSlot extends Pick<InfoModalContent, 'heading' | 'paragraphs' | 'crossMixpanelEvent'> {
  mixPanelParentEvent?: string
  getAppointmentSlots(): unknown
}

export function openAppointmentNoLongerAvailableModal(
  { heading, paragraphs, mixPanelParentEvent = '', crossMixpanelEvent, getAppointmentSlots }: TakenSlot,
): ModalInstance {
  // The click handler below refers to this constant, which works because a click can come only
  // after the assignment.
  const modal: ModalInstance = openInfoModal({
    image: OV_CONSTANTS.images.calendar_img, heading, paragraphs, crossMixpanelEvent,
    buttons: [{
      id: 'acceptAction', class: 'orvia-btns__primary', text: translate('Choose another time'),
      mixpanel: `${mixPanelParentEvent} - Clicked Choose another time`,
      onClick() {
        // The callback runs first and isn't awaited, so the modal closes without waiting for new
        // slots. If it throws at once, the modal stays open.
        getAppointmentSlots()
        modal.close()
      },
    }],
  })
  return modal
}
