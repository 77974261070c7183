/*
 * Backs the dialog that mails a saved card as a PDF, encrypted unless the member switches that
 * off. `share` runs through `sending`, which gets the form along with the error text. Success
 * closes the dialog and hands the address to the opener for its confirmation, while cancelling
 * dismisses it without a result.
 */
import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'

export interface SharedCard { selectedCard: { id: number, name: string } }

/** Mails a card. Closes with the address it went to. */
export function ShareCardModalCtrl(
  { IdCardsService }: Services, { modalInstance, selectedCard }: SharedCard & { modalInstance: ModalInstance<{ email: string }> },
) {
  const form = useForm()
  const vm = reactive({
    form, name: selectedCard.name, email: '',
    /** The recipient gets a password. */
    isEncrypted: true,
    sharing: sending(() => translateMarkup(
      'An error occurred while sharing ID Card. [[linkStart]]Please Refresh[[linkEnd]]. If problem persists, please contact us at [[email]].'), { form }),
    share, cancel: () => modalInstance.dismiss(),
  })

  function share() {
    // Both values are taken before sending, so the address handed back is the one the card went
    // to, even if the field is edited meanwhile.
    const { email, isEncrypted } = vm
    return vm.sharing.send(
      () => IdCardsService.shareIDCard({ card_id: selectedCard.id, email, pdf_encryption: isEncrypted }),
      () => modalInstance.close({ email }),
      { success: translate('[[select_card_text]] has been shared successfully.', { select_card_text: selectedCard.name }) })
  }
  return vm
}
export type ShareCardModalCtrl = ReturnType<typeof ShareCardModalCtrl>
