import { leavePage } from '@/core/askToLeave'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { familySurvey } from './familySurvey'

/** The member answers for a relative. */
export function FamilyMemberSurveyCtrl({ familyMemberService }: Services, { params }: ScreenInputs) {
  const fmid = Number(params.fmid)
  return {
    survey: familySurvey({
      load: () => familyMemberService.getInternalFamilyMemberQuestionnaire(fmid),
      submit: (answers) => familyMemberService.submitInternalFamilyMemberQuestionnaire(fmid, answers),
    }),
    goBack: () => leavePage(() => leaveFor('family_history')),
  }
}
export type FamilyMemberSurveyCtrl = ReturnType<typeof FamilyMemberSurveyCtrl>
