/*
 * Handles the last choices of the opt-out page: Touch ID and sharing data with the client.
 * Submitting sets up Touch ID first, then saves the sharing choice, then finishes.
 */
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { Wizard } from '../wizard/useWizard'
import { allDone } from './allDone'
import { enableTouchId } from './enableTouchId'

/** Ticking the Touch ID box opens its terms and a confirmation. Cancelling clears the box. */
export async function setupTouchIdFlag(wizard: Wizard) {
  // Clearing the box needs no confirmation.
  if (!wizard.isTouchIdEnabled) return
  const { commonUtils, secureStorageService } = Orvia.services
  try {
    await commonUtils.openTouchIdTermAndConditionModal()
    await commonUtils.openToggleTouchIdModal(true, secureStorageService.authenticationType())
  } catch {
    wizard.isTouchIdEnabled = false
  }
}

export function submitDataSharingWithClient(wizard: Wizard, isCancelled = false) {
  // Cancelling counts as a no, even if the box is ticked.
  const isShared = !isCancelled && wizard.isDataSharedWithClient
  // A failed Touch ID setup gives false and stops here. It has also cleared the box, so the next
  // press gets true and saves the choice.
  return wizard.ask(() => enableTouchId(wizard), (isEnabled) => isEnabled && wizard.ask(
    () => Orvia.services.profileService.updateClientSharing(isShared), () => {
      wizard.display_share_data_with_client_toggle = false
      allDone(wizard)
    }, () => translate('An error occurred while updating your data sharing preferences! Please Try Again or Contact Support.')))
}
