/*
 * Ties a family member's medical questionnaire to the shared survey screen: both route ids are
 * read once as strings, and the same pair then serves loading the questions and submitting the
 * answers.
 */
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { familySurvey } from '../family_member_survey/familySurvey'

/** A relative without an account answers for themselves. */
export function familyMemberSurveyAccessCtrl({ familyMemberService }: Services, { params }: ScreenInputs) {
  const [uid, fmid] = [String(params.uid), String(params.fmid)]
  return familySurvey({
    load: () => familyMemberService.getFamilyMedicalQuestionnaire(uid, fmid),
    submit: (answers) => familyMemberService.submitFamilyMedicalHistoryQuestionnaire(uid, fmid, answers),
  })
}
