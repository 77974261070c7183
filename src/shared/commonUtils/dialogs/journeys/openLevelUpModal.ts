import { OV_CONSTANTS } from '@/core/constants'
import { asyncModal } from '../queue/asyncModal'

export interface AchievedLevelDetails {
  level_name?: string
  level_position?: number
  points?: number
  profile_pic?: string
  rank_name?: string
  rank_position?: number
  colors?: { dark?: string, light?: string, pill?: string, pill_text?: string }
}

export function openLevelUpModal(levelDetails: AchievedLevelDetails): void {
  void asyncModal({
    templateUrl: OV_CONSTANTS.templateUrls.levelUpModal, controller: 'LevelUpModalCtrl', size: 'SIZE_350',
    windowClass: 'zindex-top badge-earned-modal', backdrop: 'static', resolve: { levelDetails },
  })
}
