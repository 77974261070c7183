import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { familySurvey } from './familySurvey'

/** The member answers for a relative. */
export function FamilyMemberSurveyCtrl({ commonUtils, familyMemberService }: Services, { params }: ScreenInputs) {
  const fmid = Number(params.fmid)
  return {
    survey: familySurvey({
      load: () => familyMemberService.getInternalFamilyMemberQuestionnaire(fmid),
      submit: (answers) => familyMemberService.submitInternalFamilyMemberQuestionnaire(fmid, answers),
    }),
    goBack: () => void commonUtils.goToState('family_history'),
  }
}
export type FamilyMemberSurveyCtrl = ReturnType<typeof FamilyMemberSurveyCtrl>
