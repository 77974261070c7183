/*
 * Warns the member, before biometric sign-in is switched on, who else could then open the account.
 * The method's name selects the sentence and the edition selects the table. Accepting closes the
 * dialog and cancelling dismisses it, which is how the opener can tell the two apart.
 */
import { computed, reactive } from 'vue'
import { isVelmont } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { markup, translateMarkup } from '@/core/texts/markup'
import { useBiometricMethod } from './biometricMethod'

/**
 * The placeholders are filled in when the warning is translated, so the company's name and its
 * emphasis stay out of the texts.
 */
const YOUR_ACCOUNT = 'your [[spanTag]] [[ parentCompanyName ]] [[spanTagEnd]] account.'
const WARNINGS = {
  'Fingerprint':
    `Enabling Fingerprint allows anyone with a registered fingerprint on this device to access ${YOUR_ACCOUNT}`,
  'Touch ID': `Enabling Touch ID allows anyone with a registered fingerprint on this device to access ${YOUR_ACCOUNT}`,
  'Face ID': `Enabling Face ID allows anyone with a registered face on this device to access ${YOUR_ACCOUNT}`,
}
/**
 * These sentences have no placeholders, so the values passed along with them go unused.
 */
const VELMONT_WARNINGS = {
  'Fingerprint':
    'Enabling fingerprint allows anyone with a registered fingerprint on this device to access your account.',
  'Touch ID': 'Enabling Touch ID allows anyone with a registered fingerprint on this device to access your account.',
  'Face ID': 'Enabling Face ID allows anyone with a registered face on this device to access your account.',
}

export function TouchIdTermsModalCtrl(_services: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const method = useBiometricMethod()
  // Both tables are keyed by the method's name, so a new or renamed method needs an entry in each.
  const warnings = isVelmont() ? VELMONT_WARNINGS : WARNINGS
  const { parentCompanyName } = Orvia.rootScope

  return reactive({
    method,
    warning: computed(() => translateMarkup(
      warnings[method.value.name], { parentCompanyName, spanTag: markup`<strong class="themed">`, spanTagEnd: markup`</strong>` })),
    accept: () => modalInstance.close(),
    cancel: () => modalInstance.dismiss(),
  })
}
export type TouchIdTermsModalCtrl = ReturnType<typeof TouchIdTermsModalCtrl>
