/*
 * Builds the content of a dialog that says a portal was connected but yielded no medical records.
 * The portal's name is filled into both paragraphs, and the single button just closes the dialog.
 * No service is needed, so the first parameter goes unused.
 */
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { InfoModalContent } from '@/shared/commonUtils/dialogs/general/genericInfoModal'

export function NoRecordsModalCtrl(
  _: Services, { modalInstance, portalName }: { modalInstance: ModalInstance, portalName: string },
): InfoModalContent {
  return {
    heading: translate('No Medical Records Found'),
    paragraphs: [
      translate(
        'We connected to [[portalName]]\'s portal, but couldn\'t gather any of your medical records', { portalName }),
      translate(
        'If you know there are records associated with this portal, we recommend reaching out to your [[portalName]] '
        + 'to see if they can fix the problem.', { portalName }),
    ],
    buttons: [{ id: 'acceptAction', text: translate('Got it'), onClick: () => modalInstance.close() }],
  }
}
