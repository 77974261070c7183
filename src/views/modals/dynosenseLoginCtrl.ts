import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { Markup } from '@/core/texts/markup'
import { withAgain } from '@/modules/my_health/modals/clinicalForms'
import { showRefusals } from '@/shared/forms/showRefusals'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'

/** Signs in with the maker of a device. */
export function dynosenseLoginCtrl({ commonUtils, myHealthService }: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const vm = reactive({
    form: useForm(),
    credentials: { username: '', password: '' },
    apiError: undefined as string | Markup | undefined,
    async signIn() {
      vm.apiError = undefined
      try {
        await myHealthService.dynosenseLogin(vm.credentials)
        modalInstance.close()
      } catch (error) {
        const isExpected = commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)
        vm.apiError = showRefusals(vm.form, error)
          ?? (isExpected || !vm.form.valid ? undefined : withAgain('An error occurred while verifying credentials.'))
      }
    },
    cancel: () => modalInstance.dismiss(),
  })
  return vm
}
export type dynosenseLoginCtrl = ReturnType<typeof dynosenseLoginCtrl>
