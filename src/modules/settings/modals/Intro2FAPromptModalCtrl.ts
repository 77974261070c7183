import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sendQuietly } from '@/core/sending/sending'
import { useForm } from '@/shared/forms/useForm'

/** The insurer's portal lets us in with a code that only the member gets. */
export function Intro2FAPromptModalCtrl(
  { loginService, payorService }: Services, { modalInstance }: { modalInstance: ModalInstance },
) {
  const vm = reactive({
    form: useForm(),
    code: '',
    submit() {
      sendQuietly(payorService.submitPayorTFA(loginService.getTFAMemberPayor()!, {
        tfa_code: vm.code.replace(/ /g, ''), tfa_data_string: loginService.getTFADataString(),
      }))
      modalInstance.close()
    },
    skip: () => modalInstance.close(),
  })
  return vm
}
export type Intro2FAPromptModalCtrl = ReturnType<typeof Intro2FAPromptModalCtrl>
