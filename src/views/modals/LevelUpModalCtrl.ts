/*
 * Hands the level a member has reached to the dialog that announces it, under the name
 * level_details, and closes that dialog without a result.
 */
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { AchievedLevelDetails } from '@/core/rest/rewards'

interface Inputs { levelDetails: AchievedLevelDetails, modalInstance: ModalInstance }

export const LevelUpModalCtrl = (_services: Services, { levelDetails, modalInstance }: Inputs) => ({
  level_details: levelDetails,
  close: () => modalInstance.close(),
})
export type LevelUpModalCtrl = ReturnType<typeof LevelUpModalCtrl>
