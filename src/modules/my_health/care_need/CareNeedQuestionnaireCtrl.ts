import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { useQuestionnaire } from '@/shared/questionnaire/useQuestionnaire'

interface Inputs {
  questionnaireIdentity: string
  careNeedId: number
  careNeedName: string
  /** The questionnaire asks why the care need doesn't apply, not whether it is done. */
  isDismissalFlow?: boolean
  modalInstance: ModalInstance
}

/** The member says that a care need is done, or doesn't apply. */
export function CareNeedQuestionnaireCtrl(
  { commonUtils, mixPanelService, questionnaireService }: Services,
  { careNeedId, careNeedName, isDismissalFlow, modalInstance, questionnaireIdentity }: Inputs,
) {
  return reactive({
    close: () => modalInstance.dismiss(),
    questionnaire: useQuestionnaire({
      identity: `${questionnaireIdentity}-${careNeedId}`, dialog: modalInstance as ModalInstance,
      detail: () => questionnaireService.getCareNeedQuestionnaireDetail(questionnaireIdentity, { care_need_id: careNeedId }),
      submit(id, answers, token) {
        if (isDismissalFlow) {
          mixPanelService.trackEvent('Clicked Submit', { careNeedName }, true, OV_CONSTANTS.MY_HEALTH_MIXPANEL_TEXT,
            'Health Summary - Why this doesn’t apply modal')
        }
        return questionnaireService.submitCareNeedQuestionnaire(id, { ...answers, care_need_id: careNeedId }, token)
      },
      sent() {
        modalInstance.close()
        void leadBack('clinical_summary', {}, { replace: true })
        commonUtils.openSimpleTextModal('', translate(
          'Thank you - we\'ll remove this from your care needs. We\'ll check back with you in the future in case anything has changed.'),
        translate('Okay'))
      },
    }),
  })
}
export type CareNeedQuestionnaireCtrl = ReturnType<typeof CareNeedQuestionnaireCtrl>
