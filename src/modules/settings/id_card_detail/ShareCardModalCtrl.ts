import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { showRefusals } from '@/shared/forms/showRefusals'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'

export interface SharedCard { selectedCard: { id: number, name: string } }

/** Mails a card. Closes with the address it went to. */
export function ShareCardModalCtrl(
  { commonUtils, IdCardsService }: Services, { modalInstance, selectedCard }: SharedCard & { modalInstance: ModalInstance<{ email: string }> },
) {
  const vm = reactive({
    form: useForm(), name: selectedCard.name, email: '',
    /** The recipient gets a password. */
    isEncrypted: true,
    error: undefined as string | Markup | undefined,
    share, cancel: () => modalInstance.dismiss(),
  })

  async function share() {
    const { email, isEncrypted } = vm
    vm.error = undefined
    try {
      await IdCardsService.shareIDCard({ card_id: selectedCard.id, email, pdf_encryption: isEncrypted })
      modalInstance.close({ email })
    } catch (error) {
      vm.error = showRefusals(vm.form, error)
      if (vm.error || !vm.form.valid || commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) return
      vm.error = translateMarkup(
        'An error occurred while sharing ID Card. [[linkStart]]Please Refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')
    }
  }
  return vm
}
export type ShareCardModalCtrl = ReturnType<typeof ShareCardModalCtrl>
