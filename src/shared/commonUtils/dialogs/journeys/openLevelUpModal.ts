/*
 * Queues the level-up dialog, so it waits until other dialogs and toasts are gone. Neither Escape
 * nor a click beside it closes it.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { AchievedLevelDetails } from '@/core/rest/rewards'
import { asyncModal } from '../queue/asyncModal'

export function openLevelUpModal(levelDetails: AchievedLevelDetails): void {
  void asyncModal({
    templateUrl: OV_CONSTANTS.templateUrls.levelUpModal, controller: 'LevelUpModalCtrl', size: 'SIZE_350',
    windowClass: 'zindex-top badge-earned-modal', backdrop: 'static', keyboard: false, resolve: { levelDetails },
  })
}
