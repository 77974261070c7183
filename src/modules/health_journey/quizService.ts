import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'

export interface HealthAssessmentItem {
  survey_id: number
  survey_title: string
  /** The title that members see. */
  changed_survey_title: string
  /** 0: not started, 1: completed. */
  status: number
  /** It belongs to a challenge. */
  is_challenge_eligible?: boolean
  /** In UTC. */
  completed_at?: string | null
}
/** The member's copies of one challenge: the one now open, and the one completed last. */
export interface LatestStageChallenge { latest_eligible_msc_id?: number | null, latest_completed_msc_id?: number | null }

const { health_assessment_list, journey_challenge, send_support_email } = OV_CONSTANTS.APIUrls.endpoints

// Quiz names by id. The list of assessments and the health timeline number them differently.
const ASSESSMENTS: Record<number, string | undefined> = {
  1: 'teladoc', 2: 'base-health', 4: 'health-history', 5: 'general-health-hra', 6: 'nutrition', 7: 'lifestyle-habits',
  8: 'emotional-wellbeing', 9: 'women-health', 10: 'diabetes', 11: 'sleep-apnea', 12: 'help-survey',
  13: 'whats-your-plan', 14: 'accountability-survey', 15: 'financial-wellness', 16: 'health-plan-member-ID',
  17: 'nutrition-preferences', 18: 'coping-with-stress', 19: 'diabetes-management-survey',
  21: 'dyslipidemia-four-survey', 22: 'daily-sleep-check-in-survey', 23: 'prediabetes-survey', 24: 'nps-survey',
  25: 'social-determinant-survey', 27: 'satisfaction-survey', 28: 'health-environment-follow-up-survey',
  29: 'covid19-symptom-checker-survey', 30: 'depression-screening-quiz', 31: 'wellness-program-follow-up-survey',
  32: 'user-expert-recruitment-survey',
}
const TIMELINE: Record<number, string | undefined> = {
  0: 'teladoc', 2: 'health-history', 3: 'general-health-hra', 4: 'nutrition', 5: 'lifestyle-habits',
  6: 'emotional-wellbeing', 7: 'women-health', 8: 'base-health', 9: 'diabetes', 10: 'sleep-apnea', 11: 'help-survey',
  12: 'whats-your-plan', 13: 'accountability-survey', 14: 'financial-wellness', 15: 'health-plan-member-ID',
  16: 'nutrition-preferences', 17: 'coping-with-stress', 18: 'diabetes-management-survey',
}

export class QuizService {
  constructor(private services: Services) {}
  /** Ids of the medical history, which has a page of its own: in the list of assessments, and in the health timeline. */
  readonly MEDICAL_SURVEY_ID_QUIZ = 3
  readonly MEDICAL_SURVEY_ID_TIMELINE = 1

  /** The name by which `quiz_base` opens a quiz. */
  getQuizURL = (id: number, kind: 'assessment' | 'health_timeline') =>
    (kind === 'assessment' ? ASSESSMENTS : TIMELINE)[id]

  getHealthAssessmentList = (query: { status?: string, completed_at?: string }) =>
    this.services.Divurodarez.one(health_assessment_list).inBackground().get<HealthAssessmentItem[] | null>(query).then(recordsOf)
  sendSatisfactionSurveySupportEmail = (body: { survey: string }) =>
    this.services.Divurodarez.one(send_support_email).post(body)
  getCurrentStageChallenge = (mscId: number) => this.services.Divurodarez
    .one(journey_challenge.base, journey_challenge.get_latest_stage_challenge, mscId).inBackground().get<LatestStageChallenge>()
}

declare module '@/core/orvia' {
  interface Services { quizService: QuizService }
}
Orvia.service('quizService', (services) => new QuizService(services))
