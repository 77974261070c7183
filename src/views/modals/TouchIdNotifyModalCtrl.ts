/*
 * Tells the member how switching biometric sign-in on or off has turned out. The status becomes a
 * kind, the kind picks a heading and a text, and the name of the device's method is put into both.
 * That name can still change while the dialog is open, so the sentences are computed from it.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { TouchIdStatus } from '@/shared/commonUtils/dialogs/biometrics/openNotificationTouchIDModal'
import { useBiometricMethod } from './biometricMethod'

const KINDS = OV_CONSTANTS.NOTIFY_MODAL_TEXT_TYPES
const NOTICES: Record<string, [heading: string, text: string]> = {
  [KINDS.ENABLE]: ['[[method]] Enabled', 'You can now log in without your password.'],
  [KINDS.DISABLE]: ['[[method]] Disabled', 'Please log in with your password from now on.'],
  [KINDS.ERROR]: ['We could not change this setting', 'Please try again in a few minutes.'],
  [KINDS.API_ERROR]: [
    'Oops! Something went wrong', '[[method]] could not be set up. Please try again in a few minutes.'],
  [KINDS.FINGERPRINT_NOT_ADDED]: [
    '[[method]] is not set up', 'Please set it up in the settings of your device first, then try again.'],
  [KINDS.STORAGE_NOT_AVAILABLE]: [
    '[[method]] is not available', 'Please protect your device with a screen lock first, then try again.'],
  [KINDS.HARDWARE_NOT_FOUND]: [
    '[[method]] is not available', 'Your device does not offer it. Please log in with your password.'],
}

/**
 * A string is already a kind. Any other truthy status becomes the API error, and an empty one the
 * general error.
 */
const kindOf = (status: TouchIdStatus) =>
  typeof status === 'string' ? status : status ? KINDS.API_ERROR : KINDS.ERROR

export function TouchIdNotifyModalCtrl(
  _services: Services, { status, modalInstance }: { status: TouchIdStatus, modalInstance: ModalInstance },
) {
  const kind = kindOf(status)
  // A kind without an entry gets the general error text, and `failed` below is true for it as
  // well.
  const [heading, text] = NOTICES[kind] ?? NOTICES[KINDS.ERROR]!
  const method = useBiometricMethod()
  // The method's name is translated on its own before it goes into the sentence. Reading
  // `method.value` here makes the computed texts follow it.
  const named = (sentence: string) => translate(sentence, { method: translate(method.value.name) })

  return reactive({
    method,
    failed: kind !== KINDS.ENABLE && kind !== KINDS.DISABLE,
    heading: computed(() => named(heading)),
    text: computed(() => named(text)),
    ok: () => modalInstance.close(),
  })
}
export type TouchIdNotifyModalCtrl = ReturnType<typeof TouchIdNotifyModalCtrl>
