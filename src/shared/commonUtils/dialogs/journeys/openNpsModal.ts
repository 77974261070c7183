import { OV_CONSTANTS } from '@/core/constants'
import type { Given } from '@/core/modal/modalService'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { asyncModal } from '../queue/asyncModal'

/** Several events may call for it at once, and nobody is asked the same again right after an answer. */
let isAsking = false
forgetWithMember({ forget: () => { isAsking = false } })

/** The survey on the app comes when nothing else is open. Without its questions it asks for them itself. */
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
