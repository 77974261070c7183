import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance, ModalOptions } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { useForm } from '../forms/useForm'

interface Shared<Answer> {
  /** The person who shared the document. */
  fullName: string
  documentTitle: string
  /** Asks the platform whether the password is right. */
  access: (password: string) => Promise<Answer>
  size?: ModalOptions['size']
}

/** Asks people who got a link and a password by mail for the password. Closes with the platform's answer to the right one. */
export const askMailedPassword = <Answer>(shared: Shared<Answer>) => Orvia.services.modalService.open({
  templateUrl: OV_CONSTANTS.templateUrls.eobShareAccessModal, controller: MailedPasswordCtrl<Answer>, resolve: { shared }, size: shared.size,
  windowClass: 'modal-center-vertical', backdrop: 'static', keyboard: false,
})

function MailedPasswordCtrl<Answer>(_: Services, { modalInstance, shared }: { modalInstance: ModalInstance<Answer>, shared: Shared<Answer> }) {
  const form = useForm()
  const failure = () => translateMarkup(
    'An error occurred while validating credentials. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
  const vm = reactive({
    ...shared, nonDismissable: true, form, password: '',
    opening: sending(failure, {
      mayRepeat: true,
      // Any refusal is about the password, so it shows under that field.
      outcomes: { [OV_CONSTANTS.settings.BAD_REQUEST]: (error) => {
        const refusal = Object.values(refusalsOf(error)).join(' ')
        if (!refusal) return failure()
        form.setError('password', refusal)
      } },
    }),
    submit,
  })

  function submit() {
    const password = vm.password.trim()
    return vm.opening.send(() => shared.access(password), (answer) => modalInstance.close(answer))
  }
  return vm
}
export type MailedPasswordCtrl = ReturnType<typeof MailedPasswordCtrl>
