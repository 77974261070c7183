import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { Wizard } from '../wizard/useWizard'
import { allDone } from './allDone'
import { enableTouchId } from './enableTouchId'

/** Ticking the Touch ID box first opens its terms and a confirmation. */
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

/** Saves whether the client may see the member's data. */
export function submitDataSharingWithClient(wizard: Wizard, isCancelled = false) {
  const isShared = !isCancelled && wizard.isDataSharedWithClient
  return wizard.ask(() => enableTouchId(wizard), (isEnabled) => isEnabled && wizard.ask(
    () => Orvia.services.profileService.updateClientSharing(isShared), () => {
      wizard.display_share_data_with_client_toggle = false
      allDone(wizard)
    }, () => translate('An error occurred while updating your data sharing preferences! Please Try Again or Contact Support.')))
}
