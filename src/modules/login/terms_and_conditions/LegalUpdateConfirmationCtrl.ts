/*
 * Backs the dialog that asks for confirmation after a member declines new legal documents.
 * Confirming tracks the event, logs out and closes the dialog, while dismissing leaves the session
 * as it is.
 */
import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'

/** Members who decline the new documents are signed out. */
export function LegalUpdateConfirmationCtrl(
  { accountsService, mixPanelService }: Services, { modalInstance }: { modalInstance: ModalInstance },
) {
  return reactive({
    dismiss: () => modalInstance.dismiss(),
    declineUpdate() {
      mixPanelService.trackEvent('New TOS/PP Decline confirmed')
      accountsService.logout()
      modalInstance.close()
    },
  })
}
export type LegalUpdateConfirmationCtrl = ReturnType<typeof LegalUpdateConfirmationCtrl>
