import { OV_CONSTANTS } from '@/core/constants'
import type { Given } from '@/core/modal/modalService'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { asyncModal } from '../queue/asyncModal'

/** Keeps several events from opening the survey more than once. */
let isAsking = false
forgetWithMember({ forget: () => { isAsking = false } })

/** Opens the survey on the app (NPS) once no other dialog is open. Without `quizData` it loads the questions. */
export async function openNpsModal(quizData?: Given<'JourneyQuizCtrl'>['quizData']) {
  if (isAsking) return
  isAsking = true
  const dialog = await asyncModal({
    templateUrl: OV_CONSTANTS.templateUrls.npsModal, controller: 'JourneyQuizCtrl',
    resolve: { quizName: OV_CONSTANTS.params.npsSurvey, quizData },
  })
  await dialog.result.catch(() => {})
  isAsking = false
}
