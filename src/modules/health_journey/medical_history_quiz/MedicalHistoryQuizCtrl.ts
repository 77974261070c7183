import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { useMedicalHistory } from './useMedicalHistory'

/** Dialog of the health summary, about diseases and surgeries alone. */
export function MedicalHistoryQuizCtrl({ commonUtils }: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  return {
    quiz: useMedicalHistory({
      isShort: true, dialog: modalInstance,
      onSaved() {
        commonUtils.showSuccessToast(translate('Nice! You’ve successfully added your medical questionnarie.'))
        modalInstance.close()
      },
    }),
    close: () => modalInstance.dismiss({ apiSuccess: false }),
  }
}
export type MedicalHistoryQuizCtrl = ReturnType<typeof MedicalHistoryQuizCtrl>
