import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { Wizard } from '../wizard/useWizard'
import { allDone } from './allDone'

/** Ticking the box first asks whether the member knows what it means. */
export async function setupTouchIdFlag(wizard: Wizard) {
  if (!wizard.isTouchIdEnabled) return
  const { commonUtils, secureStorageService } = Orvia.services
  try {
    await commonUtils.openTouchIdTermAndConditionModal()
    await commonUtils.openToggleTouchIdModal(true, secureStorageService.authenticationType())
  } catch {
    wizard.isTouchIdEnabled = false
  }
}

/** False when the fingerprint could not be set up. */
async function enableTouchId(wizard: Wizard): Promise<boolean> {
  const { deviceService, emailStoreService, loginFactory, secureStorageService } = Orvia.services
  if (!deviceService.isMobileApp || !wizard.isTouchIdEnabled) return true
  try {
    await deviceService.ready
    await secureStorageService.setTouchSignUpCredentials(wizard.email)
    await emailStoreService.saveEmail(wizard.email)
    Object.assign(wizard, { isTouchIdEnabled: false, email: '' })
    return true
  } catch (failure) {
    loginFactory.handleFailureResponse(failure)
    return false
  }
}

/** Tells the client's choice: whether it may see the member's data. */
export function submitDataSharingWithClient(wizard: Wizard, isCancelled = false) {
  const isShared = !isCancelled && wizard.isDataSharedWithClient
  return wizard.ask(() => enableTouchId(wizard), (isEnabled) => isEnabled && wizard.ask(
    () => Orvia.services.profileService.updateClientSharing(isShared), () => {
      wizard.display_share_data_with_client_toggle = false
      allDone(wizard)
    }, () => translate('An error occurred while updating your data sharing preferences! Please Try Again or Contact Support.')))
}
