/*
 * Shows a questionnaire in a dialog and sends the answers for one recurring event.
 * `useQuestionnaire` runs the whole course, while the callbacks given to it say where questions
 * come from and where answers go.
 */
import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { useQuestionnaire } from '@/shared/questionnaire/useQuestionnaire'

interface Inputs { questionnaireIdentity: string, recurringEventDetailId: number, modalInstance: ModalInstance }

export function MedicationNotTakenSurveyCtrl(
  { medicPharmaciesService, questionnaireService }: Services,
  { modalInstance, questionnaireIdentity, recurringEventDetailId }: Inputs,
) {
  // The identity joins both ids, so 'abc' and 7 give `abc-7`: the same questions about another
  // event count as a different questionnaire.
  return reactive({
    questionnaire: useQuestionnaire({
      identity: `${questionnaireIdentity}-${recurringEventDetailId}`, dialog: modalInstance,
      detail: () => questionnaireService.getPharmaceuticalQuestionnaireDetail(questionnaireIdentity),
      submit: (id, answers, token) => medicPharmaciesService.submitMedicationQuestionnaire(recurringEventDetailId, id, answers, token),
      sent: () => modalInstance.close(),
    }),
    skipQuestionnaire: () => modalInstance.close(),
  })
}
export type MedicationNotTakenSurveyCtrl = ReturnType<typeof MedicationNotTakenSurveyCtrl>
