import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { refusalOf } from '@/core/rest/refusals'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'

/** Takes the code that the insurer's portal sent to the member. The dialog closes at once; if the code is wrong, a notice says so. */
export function Intro2FAPromptModalCtrl(
  { loginService, payorService }: Services, { modalInstance }: { modalInstance: ModalInstance },
) {
  const submitting = sending((error) => refusalOf(error, 'tfa_code') ?? refusalOf(error)
    ?? translate('This code does not work. Please log in again to get a new one.'))
  // Remember whose code this is: another insurer may ask for one while the member types.
  const memberPayorId = loginService.getTFAMemberPayor()!
  const tfa_data_string = loginService.getTFADataString()
  const vm = reactive({
    form: useForm(),
    code: '',
    submit() {
      modalInstance.close()
      void submitting.send(() => payorService.submitPayorTFA(memberPayorId, { tfa_code: vm.code.replace(/ /g, ''), tfa_data_string }))
    },
    skip: () => modalInstance.close(),
  })
  return vm
}
export type Intro2FAPromptModalCtrl = ReturnType<typeof Intro2FAPromptModalCtrl>
