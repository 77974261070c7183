import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { withAgain } from '@/modules/my_health/modals/clinicalForms'
import { useForm } from '@/shared/forms/useForm'

/** Signs in with the maker of a device. */
export function dynosenseLoginCtrl({ myHealthService }: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const form = useForm()
  const vm = reactive({
    form, credentials: { username: '', password: '' },
    signingIn: sending(() => withAgain('An error occurred while verifying credentials.'), { form, mayRepeat: true }),
    signIn() {
      const credentials = { ...vm.credentials }
      return vm.signingIn.send(() => myHealthService.dynosenseLogin(credentials), () => modalInstance.close())
    },
    cancel: () => modalInstance.dismiss(),
  })
  return vm
}
export type dynosenseLoginCtrl = ReturnType<typeof dynosenseLoginCtrl>
