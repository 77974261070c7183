import { Orvia } from '@/core/orvia'
import type { Wizard } from '../wizard/useWizard'

/** Returns false if the fingerprint couldn't be set up. The next press of the button goes on without it, as the settings offer it again. */
export async function enableTouchId(wizard: Wizard): Promise<boolean> {
  const { deviceService, emailStoreService, loginFactory, secureStorageService } = Orvia.services
  if (!deviceService.isMobileApp || !wizard.isTouchIdEnabled) return true
  wizard.isTouchIdEnabled = false
  try {
    await deviceService.ready
    await secureStorageService.setTouchSignUpCredentials(wizard.email)
    await emailStoreService.saveEmail(wizard.email)
    wizard.email = ''
    return true
  } catch (failure) {
    loginFactory.handleFailureResponse(failure)
    return false
  }
}
