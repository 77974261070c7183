/*
 * Builds the content of a dialog that tells the member about waiting invitations. One button leads
 * to the kinfold page and closes the dialog, the other dismisses it and hands over to
 * openDashboardMRCModals.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { InfoModalContent } from '@/shared/commonUtils/dialogs/general/genericInfoModal'

export function InvitationsModalCtrl(
  { commonUtils }: Services, { kinfoldTerm, modalInstance }: { kinfoldTerm: string, modalInstance: ModalInstance },
): InfoModalContent {
  return {
    image: OV_CONSTANTS.images.kinfold,
    heading: translate('You’re Popular!'),
    paragraphs: [translate(
      'You\'ve got [[kinfoldTerm]] invitations waiting for you. '
      + 'Find out who’s asked you to join their [[kinfoldTerm]]!', { kinfoldTerm })],
    buttons: [
      {
        id: 'view-invites', text: translate('View Invites'),
        onClick() {
          void openPage('kinfold')
          modalInstance.close()
        },
      },
      {
        id: 'not-now', class: 'orvia-btns__secondary', text: translate('Not Now'),
        // Dismissing comes first, so that this dialog is already on its way out when
        // openDashboardMRCModals runs. Viewing the invites skips that call.
        onClick() {
          modalInstance.dismiss()
          void commonUtils.openDashboardMRCModals()
        },
      },
    ],
  }
}
