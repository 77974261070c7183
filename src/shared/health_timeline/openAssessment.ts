import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { MedicalHistoryItem } from '../records/medicalHistory'

/** Shows the answers that a member has given, and leads back here. */
export function openAssessment({ assessment_id: id }: MedicalHistoryItem) {
  const { quizService } = Orvia.services
  const [state, own] = id === quizService.MEDICAL_SURVEY_ID_TIMELINE
    ? ['medical_history_quiz', {}] as const : ['quiz_base', { quiz: quizService.getQuizURL(id!, 'health_timeline') }] as const
  void openPage(state, own)
}
