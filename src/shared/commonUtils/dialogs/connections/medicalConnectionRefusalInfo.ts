/*
 * Asks members who are about to skip their credentials whether they mean it. Both buttons report
 * an event and then end the dialog, and the caller tells them apart by how it ended: closed with
 * true for skipping, dismissed for going back.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { openInfoModal } from '../general/genericInfoModal'

/**
 * Ends in a space, so the button's name can follow directly, as in '... - Clicked Skip'.
 */
const EVENT = 'Providers - Medical Records - Are you sure? - Clicked '

/** Closed with true when the member goes on without the records, dismissed when they do enter their credentials. */
export function medicalConnectionRefusalInfo(eventProperties?: Record<string, unknown>): ModalInstance<true> {
  const { mixPanelService } = Orvia.services
  const modal: ModalInstance<true> = openInfoModal<true>({
    image: OV_CONSTANTS.images.health_record,
    heading: translate('Are you sure?'),
    paragraphs: [translate(
      'If you cancel before adding your credentials, you won’t receive your medical records from this provider.')],
    hideClose: true,
    buttons: [
      {
        id: 'close-action', class: 'orvia-btns__primary mb-10', text: translate('Enter My Credentials'),
        onClick() {
          mixPanelService.trackEvent(`${EVENT}Enter My Credentials`, eventProperties)
          // Entering credentials counts as a dismissal because it calls off the refusal, so code
          // that waits for the result must handle a rejection.
          modal.dismiss()
        },
      },
      {
        id: 'skip-action', class: 'orvia-btns__secondary', text: translate('Skip'),
        onClick() {
          mixPanelService.trackEvent(`${EVENT}Skip`)
          modal.close(true)
        },
      },
    ],
  })
  return modal
}
