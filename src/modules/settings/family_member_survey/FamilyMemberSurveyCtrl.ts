/*
 * Connects the shared survey to the member's own requests for one relative, whose id comes from
 * the page's parameters, and leads back to the family history.
 */
import { leavePage } from '@/core/askToLeave'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { familySurvey } from './familySurvey'

/** The member answers for a relative. */
export function FamilyMemberSurveyCtrl({ familyMemberService }: Services, { params }: ScreenInputs) {
  const fmid = Number(params.fmid)
  const survey = familySurvey({
    load: () => familyMemberService.getInternalFamilyMemberQuestionnaire(fmid),
    submit: (answers) => familyMemberService.submitInternalFamilyMemberQuestionnaire(fmid, answers),
  })
  Orvia.rootScope.headerTitle = translate('Add Family Member')
  // `isCompleted` is read on leaving, not now, so a survey finished in between replaces its page
  // in the history.
  return { survey, goBack: () => leavePage(() => leaveFor('family_history', {}, { replace: survey.isCompleted })) }
}
export type FamilyMemberSurveyCtrl = ReturnType<typeof FamilyMemberSurveyCtrl>
