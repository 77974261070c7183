/*
 * Supplies the dialog that announces completed challenges. Name and quiz flag come from the first
 * challenge, count and points from all of them. The dialog closes with the journey's id to start
 * the next one, or is dismissed as done.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { plainText } from '@/core/texts/plainText'

export interface AnnouncedChallenge {
  name?: string
  points?: number
  challenge?: { name?: string, completion_method?: number }
}
interface Inputs { challenges: AnnouncedChallenge[], journeyId: number, modalInstance: ModalInstance<number> }

export function ChallengeCompleteModalCtrl({ dynamicSettingsService }: Services, inputs: Inputs) {
  const { challenges, journeyId, modalInstance } = inputs
  const [first] = challenges

  // Missing points count as 0, so 10, none and 5 give 15. An empty list gives a count and a sum of
  // 0.
  const vm = reactive({
    count: challenges.length,
    name: plainText(first?.name || first?.challenge?.name),
    isQuiz: first?.challenge?.completion_method === OV_CONSTANTS.QUIZ_COMPLETION_METHOD,
    points: challenges.reduce((sum, { points = 0 }) => sum + points, 0),
    showPoints: false,
    startNext: () => modalInstance.close(journeyId),
    done: () => modalInstance.dismiss(OV_CONSTANTS.DONE),
  })
  // The points stay hidden until the settings grant the permission, and also when loading them
  // fails.
  dynamicSettingsService.memberDynamicSettings()
    .then(({ member_permissions }) => { vm.showPoints = member_permissions?.points_permission === true }, () => {})
  return vm
}
export type ChallengeCompleteModalCtrl = ReturnType<typeof ChallengeCompleteModalCtrl>
