import { Orvia } from '@/core/orvia'
import { BaseHealthService } from '@/modules/health_journey/baseHealthService'
import { HraService } from '@/modules/health_journey/hraService'
import type { QuizEndpoint } from '@/modules/health_journey/hraService'
import * as forms from '@/modules/health_journey/quiz_forms'
import type {
  AllergyFields, Choice, ConditionFields, EntryRow, OtherAllergy, OtherDisease, ReactionMapping, Selectable, SubOptionMap, SurgeryFields,
} from '@/modules/health_journey/quiz_forms'
import { QuizService } from '@/modules/health_journey/quizService'
import * as riskPayload from '@/modules/health_journey/riskPayload'

// Leave out the functions that the forms only use internally.
const { known: _known, ownAge: _ownAge, ownDisease: _ownDisease, typedReactions: _typedReactions, ...operations } = forms

Object.assign(QuizService.prototype, operations, {
  createReactionMapping(choices: (Choice & Partial<Selectable>)[]) { for (const choice of choices) choice.selected = false },

  getAnswers: (
    conditions: ConditionFields, surgeries: SurgeryFields, otherSurgeries?: Parameters<typeof forms.getAnswers>[0]['otherSurgeries'],
    surgeryDetails?: Record<string, string>, otherDiseases?: EntryRow<OtherDisease>[], diseaseKinds?: SubOptionMap,
    surgeryKinds?: SubOptionMap, allergies?: AllergyFields, reactions?: ReactionMapping, otherAllergies?: EntryRow<OtherAllergy>[],
  ) => forms.getAnswers({
    conditions, surgeries, otherSurgeries, surgeryDetails, otherDiseases, diseaseKinds, surgeryKinds, allergies, reactions, otherAllergies,
  }),
})

Object.assign(BaseHealthService.prototype, riskPayload)

/** Each entry becomes a method `get...` and a method `submit...`. */
const SURVEYS: Record<string, QuizEndpoint> = {
  GeneralHealthHRAQuiz: 'general_health_hra_quiz',
  NutritionQuiz: 'nutrition_quiz',
  LifestyleHabitsQuiz: 'lifestyle_habits_quiz',
  EmotionalWellbeingQuiz: 'emotional_wellbeing_quiz',
  WomenHealthQuiz: 'women_health_quiz',
  HelpSurveyQuiz: 'help_survey_quiz',
  DiabetesSurveyQuiz: 'diabetes_survey_quiz',
  SleepApneaSurveyQuiz: 'sleep_apnea_quiz',
  DepressionScreeningSurveyQuiz: 'depression_screening_quiz',
  WhatsYourPlanSurveyQuiz: 'whats_your_plan_survey_quiz',
  AccountabilitySurveyQuiz: 'accountability_survey_quiz',
  FinancialWellnessSurvey: 'financial_wellness_survey',
  NutritionPreferencesSurvey: 'nutrition_preferences_survey',
  CopingWithStressSurvey: 'coping_with_stress_survey',
  ManagingDiabetesSurvey: 'diabetes_management_survey',
  NutritionCheckInTwoSurvey: 'nutrition_check_in_two_survey',
}
for (const [name, key] of Object.entries(SURVEYS)) {
  Object.assign(HraService.prototype, {
    [`get${name}`]: () => Orvia.services.hraService.getSurvey(key),
    [`submit${name}`]: (answers: object) => Orvia.services.hraService.submitSurvey(key, answers),
  })
}
