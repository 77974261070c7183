import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { useForm } from '../forms/useForm'
import type { ModalInstance } from '../modal/modalService'

interface Shared<Answer> {
  /** Who has shared it. */
  fullName: string
  documentTitle: string
  /** Asks the platform whether the password is right. */
  access: (password: string) => Promise<Answer>
}

/** For whoever got a link and a password by mail. Only the right password ends it, with what the platform answers. */
export const askMailedPassword = <Answer>(shared: Shared<Answer>) => Orvia.services.modalService.open<Answer>({
  templateUrl: OV_CONSTANTS.templateUrls.eobShareAccessModal, controller: MailedPasswordCtrl, resolve: { shared },
  size: 'SIZE_414', windowClass: 'modal-center-vertical', backdrop: 'static', keyboard: false,
})

function MailedPasswordCtrl(
  { commonUtils }: Services, { modalInstance, shared }: { modalInstance: ModalInstance, shared: Shared<unknown> },
) {
  const vm = reactive({
    ...shared, nonDismissable: true, form: useForm(), password: '', error: undefined as Markup | undefined, submit,
  })

  async function submit() {
    vm.error = undefined
    try {
      modalInstance.close(await shared.access(vm.password))
    } catch (error) {
      const refusal = Object.values(refusalsOf(error)).join(' ')
      if (refusal) vm.form.setError('password', refusal)
      else if (!commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) {
        vm.error = translateMarkup(
          'An error occurred while validating credentials. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
      }
    }
  }
  return vm
}
export type MailedPasswordCtrl = ReturnType<typeof MailedPasswordCtrl>
