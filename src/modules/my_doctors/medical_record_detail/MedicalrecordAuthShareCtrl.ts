import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { mailDocument } from '@/shared/mailed_password/mailDocument'

interface Inputs { authId: number, modalInstance: ModalInstance }

/** Mails somebody a signed release. */
export function MedicalrecordAuthShareCtrl({ doctorsService }: Services, { authId, modalInstance }: Inputs) {
  const mailing = mailDocument({
    question: {
      heading: translate('Share Medical Record Authorization Document'),
      warning: translate('You are about to share your medical record authorization details. This contains Protected Health Information (PHI).'),
    },
    share: (person) => doctorsService.medicalRecordAuthorizationShare({ ...person, authorization: authId }),
    failure: translateMarkup(
      'An error occurred while sharing authorization.[[aTag]] Please refresh [[aTagEnd]]. If problem persists, please contact us at [[email]].'),
    refusal: translate('Please check the data you have entered.'),
    shared: () => modalInstance.close(),
  })
  return Object.assign(mailing, { cancel: () => modalInstance.dismiss() })
}
export type MedicalrecordAuthShareCtrl = ReturnType<typeof MedicalrecordAuthShareCtrl>
