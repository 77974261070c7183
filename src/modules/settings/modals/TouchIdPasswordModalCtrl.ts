/*
 * Asks for the account password before a biometric login is switched on or off, with texts and
 * image to suit face or touch. Confirming hashes the password, has it validated and closes the
 * modal if that succeeds. A wrong password keeps the dialog open and marks the field.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { biometricMethod } from '@/views/modals/biometricMethod'

const { BAD_REQUEST } = OV_CONSTANTS.settings

/** Closes once the member has entered the right password. */
export function TouchIdPasswordModalCtrl(
  { $crypto, secureStorageService, touchIdService }: Services,
  { touchId, modalInstance }: { touchId: boolean, modalInstance: ModalInstance },
) {
  const kind = secureStorageService.authenticationType() === OV_CONSTANTS.FACE_ID_PLUGIN_VALUE ? 'face' : 'touch'
  // Created ahead of the reactive state because the outcome for BAD_REQUEST also needs it to set
  // the error on the password field.
  const form = useForm()
  const vm = reactive({
    form,
    password: '',
    checking: sending(() => undefined, {
      mayRepeat: true,
      outcomes: { [BAD_REQUEST]: () => form.setError('password', translate('Please enter correct password.')) },
    }),
    event: `${kind} Password Confirm`,
    image: kind === 'face' ? OV_CONSTANTS.images.faceID : OV_CONSTANTS.images.touchID,
    method: biometricMethod(kind).name,
    enableDisableText: translate(touchId ? 'enable' : 'disable'),
    // Hashing happens inside the sent task, so a failure there is handled like a failed request.
    confirm: () => vm.checking.send(
      async () => touchIdService.validatePassword({ password: await $crypto.hash(vm.password) }), () => modalInstance.close()),
  })
  return vm
}
export type TouchIdPasswordModalCtrl = ReturnType<typeof TouchIdPasswordModalCtrl>
