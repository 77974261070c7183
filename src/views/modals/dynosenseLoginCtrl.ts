/*
 * Sends the member's user name and password for a device maker's account, and closes the dialog
 * once they are accepted. `signingIn` carries the state of the request and its error message, so a
 * failed attempt leaves the dialog open.
 */
import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { useForm } from '@/shared/forms/useForm'

/** Signs in with the maker of a device. */
export function dynosenseLoginCtrl({ myHealthService }: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const form = useForm()
  const vm = reactive({
    form, credentials: { username: '', password: '' },
    signingIn: sending(() => translateMarkup(
      'An error occurred while verifying credentials. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].',
    ), { form, mayRepeat: true }),
    signIn() {
      // The copy fixes what is sent, even if the member goes on typing.
      const credentials = { ...vm.credentials }
      return vm.signingIn.send(() => myHealthService.dynosenseLogin(credentials), () => modalInstance.close())
    },
    cancel: () => modalInstance.dismiss(),
  })
  return vm
}
export type dynosenseLoginCtrl = ReturnType<typeof dynosenseLoginCtrl>
