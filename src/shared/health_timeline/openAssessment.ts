import { pageOpens } from '@/core/guard/pathOpens'
import { isSameId } from '@/core/isSameId'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { MedicalHistoryItem } from '../records/medicalHistory'

function pageOf({ assessment_id: id }: MedicalHistoryItem) {
  const { quizService } = Orvia.services
  if (isSameId(id, quizService.MEDICAL_SURVEY_ID_TIMELINE)) return ['medical_history_quiz', {}] as const
  const quiz = quizService.getQuizURL(id!, 'health_timeline')
  return quiz && ['quiz_base', { quiz }] as const
}
/** Whether the assessment's answers can be shown. Some have no page, or none that a helper may open. */
export function hasAnswers(entry: MedicalHistoryItem) {
  const found = pageOf(entry)
  return !!found && pageOpens(found[0], found[1])
}

/** Opens the answers that the member has given, with a way back to the current page. */
export function openAssessment(entry: MedicalHistoryItem) {
  const found = pageOf(entry)
  if (!found) return
  const [page, params] = found
  void openPage(page, params)
}
