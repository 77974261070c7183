import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import { biometricMethod } from '@/views/modals/biometricMethod'

/** Closes once the member has proven to be the one who signs in here. */
export function TouchIdPasswordModalCtrl(
  { $crypto, commonUtils, secureStorageService, touchIdService }: Services,
  { touchId, modalInstance }: { touchId: boolean, modalInstance: ModalInstance<void> },
) {
  const kind = secureStorageService.authenticationType() === OV_CONSTANTS.FACE_ID_PLUGIN_VALUE ? 'face' : 'touch'
  const vm = reactive({
    form: useForm(),
    password: '',
    event: `${kind} Password Confirm`,
    image: kind === 'face' ? OV_CONSTANTS.images.faceID : OV_CONSTANTS.images.touchID,
    method: biometricMethod(kind).name,
    enableDisableText: translate(touchId ? 'enable' : 'disable'),
    confirm,
  })

  async function confirm() {
    try {
      await touchIdService.validatePassword({ password: await $crypto.hash(vm.password) })
      modalInstance.close()
    } catch (error) {
      const { status } = error as ApiError
      const isWrong = status === OV_CONSTANTS.settings.BAD_REQUEST && !commonUtils.getExpectedExceptionStatusCodes().includes(status)
      if (isWrong) vm.form.setError('password', translate('Please enter correct password.'))
    }
  }
  return vm
}
export type TouchIdPasswordModalCtrl = ReturnType<typeof TouchIdPasswordModalCtrl>
