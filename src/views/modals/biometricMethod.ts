import { shallowRef } from 'vue'
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

const METHODS = {
  fingerprint: { name: 'Fingerprint', icon: 'icon-fingerprint' },
  touchId: { name: 'Touch ID', icon: 'icon-fingerprint' },
  faceId: { name: 'Face ID', icon: 'icon-face' },
} as const
type BiometricMethod = typeof METHODS[keyof typeof METHODS]

/** What members call their device's biometric sign-in. Only Apple's devices have their own names for it. */
export function biometricMethod(authenticationType?: string): BiometricMethod {
  if (!Orvia.rootScope.isApplePlatform) return METHODS.fingerprint
  return authenticationType === OV_CONSTANTS.FACE_ID_PLUGIN_VALUE ? METHODS.faceId : METHODS.touchId
}

/** Whether an Apple device has Touch ID or Face ID is only known once `touchIdAvailable` has settled, so the name may change. */
export function useBiometricMethod() {
  const { secureStorageService } = Orvia.services
  const method = shallowRef(biometricMethod(secureStorageService.authenticationType()))
  const show = () => { method.value = biometricMethod(secureStorageService.authenticationType()) }
  secureStorageService.touchIdAvailable.then(show, show)
  return method
}
