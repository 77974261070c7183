import type { Services } from '@/core/orvia'
import type { AchievedLevelDetails } from '@/shared/commonUtils/dialogs/journeys/openLevelUpModal'
import type { ModalInstance } from '@/shared/modal/modalService'

interface Inputs { levelDetails: AchievedLevelDetails, modalInstance: ModalInstance }

export const LevelUpModalCtrl = (_services: Services, { levelDetails, modalInstance }: Inputs) => ({
  level_details: levelDetails,
  close: () => modalInstance.close(),
})
export type LevelUpModalCtrl = ReturnType<typeof LevelUpModalCtrl>
