import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { QuizEndpoint } from '../hraService'
import type { QuizDefinition } from './quiz'

const { params: { npsSurvey } } = OV_CONSTANTS

export interface Quiz {
  title: string
  load(): Promise<QuizDefinition>
  submit(answers: object): Promise<unknown>
  /** Only members of a client get this quiz. */
  isForClients?: boolean
  isPaged?: boolean
  /** Asks to confirm the answers even if the quiz was completed before. */
  isAlwaysConfirmed?: boolean
}
type More = Pick<Quiz, 'isForClients' | 'isPaged' | 'isAlwaysConfirmed'>

const survey = (title: string, key: QuizEndpoint, more: More = {}): Quiz => ({
  title, load: () => Orvia.services.hraService.getSurvey(key),
  submit: (answers) => Orvia.services.hraService.submitSurvey(key, answers), ...more,
})
const own = (title: string, service: 'teladocService' | 'baseHealthService' | 'healthHistoryService', more: More = {}): Quiz => ({
  title, load: () => Orvia.services[service].getQuiz() as Promise<QuizDefinition>,
  submit: (answers) => Orvia.services[service].submitQuiz(answers), ...more,
})
const CLIENTS = { isForClients: true }
const CONFIRMED = { isAlwaysConfirmed: true }

export const quizzes: Record<string, Quiz | undefined> = {
  teladoc: own('Pre Visit Questions', 'teladocService'),
  'base-health': own('Base Health Assessment', 'baseHealthService'),
  'health-history': own('Your Health Portrait', 'healthHistoryService', { isPaged: true }),
  'general-health-hra': survey('General Health', 'general_health_hra_quiz', CLIENTS),
  nutrition: survey('Nutrition', 'nutrition_quiz', CLIENTS),
  'lifestyle-habits': survey('Lifestyle and Habits', 'lifestyle_habits_quiz', CLIENTS),
  'emotional-wellbeing': survey('Emotional Wellbeing', 'emotional_wellbeing_quiz', CLIENTS),
  'women-health': survey('Women\'s Health', 'women_health_quiz', CLIENTS),
  'help-survey': survey('Help Us Help You', 'help_survey_quiz'),
  'sleep-apnea': survey('Sleep Apnea', 'sleep_apnea_quiz', CONFIRMED),
  diabetes: survey('Diabetes Assessment', 'diabetes_survey_quiz', CONFIRMED),
  'whats-your-plan': survey('What\'s Your Plan?', 'whats_your_plan_survey_quiz'),
  'accountability-survey': survey('Accountability Survey', 'accountability_survey_quiz'),
  'financial-wellness': survey('Financial Wellness Assessment', 'financial_wellness_survey'),
  'nutrition-preferences': survey('Nutrition Goals', 'nutrition_preferences_survey'),
  'coping-with-stress': survey('Coping with Stress', 'coping_with_stress_survey'),
  'diabetes-management-survey': survey('Diabetes Management', 'diabetes_management_survey'),
  'nutrition-check-in-two': survey('Nutrition Check In 2', 'nutrition_check_in_two_survey'),
  'dyslipidemia-four-survey': survey('Let\'s lower that cholesterol!', 'dyslipidemia_four_survey'),
  'daily-sleep-check-in-survey': survey('Sleep Check In', 'daily_sleep_check_in_survey'),
  'prediabetes-survey': survey('Are You at Risk for Diabetes?', 'prediabetes_survey'),
  'social-determinant-survey': survey('Your Health Environment', 'social_determinants_survey', CONFIRMED),
  'satisfaction-survey': survey('Satisfaction Survey', 'satisfaction_survey', CONFIRMED),
  'health-environment-follow-up-survey': survey('Health Follow Up Survey', 'health_follow_up_survey', CONFIRMED),
  'covid19-symptom-checker-survey': survey('COVID-19 Symptom Checker', 'covid19_symptom_checker_survey', { isPaged: true, ...CONFIRMED }),
  'depression-screening-quiz': survey('Quiz', 'depression_screening_quiz', CONFIRMED),
  'wellness-program-follow-up-survey': survey('Wellness Program Follow Up Survey', 'wellness_program_health_follow_up_survey', CONFIRMED),
  'user-expert-recruitment-survey': survey('User Expert Recruitment', 'user_expert_recruitment_survey', CONFIRMED),
  [npsSurvey]: {
    title: 'Quiz', isPaged: true, ...CONFIRMED,
    load: () => Orvia.services.npsService.getSurvey(),
    submit: (answers) => Orvia.services.$featureFlags.fetchedFeatureFlags.useNPSService
      ? Orvia.services.npsV2Service.submitQuestionnaire(answers) : Orvia.services.npsService.submitSurvey(answers),
  },
}
