import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'

/** Shows the answers that a member has given, and leads back here. */
export function openAssessment(id?: number | null) {
  if (id == null) return
  const { commonUtils, quizService } = Orvia.services
  const { current, params } = router.globals
  const [state, own] = id === quizService.MEDICAL_SURVEY_ID_TIMELINE
    ? ['medical_history_quiz', {}] as const : ['quiz_base', { quiz: quizService.getQuizURL(id, 'health_timeline') }] as const
  void commonUtils.goToState(state, own, current.name, params)
}
