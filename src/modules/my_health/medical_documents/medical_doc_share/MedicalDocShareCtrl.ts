import { leavePage } from '@/core/askToLeave'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { mailDocument } from '@/shared/mailed_password/mailDocument'

/** Mails somebody a link and a password for one document. */
export function MedicalDocShareCtrl({ medicalDocsService }: Services, { params }: ScreenInputs) {
  const id = Number(params.medicalDocId)
  const goBack = () => void leadBack('medical_documents')
  const mailing = mailDocument({
    question: {
      heading: translate('Share Medical Document'),
      warning: translate('You are about to share your medical document. Your medical document contains Protected Health Information (PHI).'),
    },
    size: 'SIZE_504',
    share: (person) => medicalDocsService.medicalDocShare({ ...person, member_medical_doc: id }),
    failure: translateMarkup(
      'An error occurred while sharing medical docs. [[aTag]] Please Refresh [[aTagEnd]]. If problem persists, please contact us at [[email]].'),
    shared: () => void leadBack('medical_documents', {}, { replace: true }),
  })
  return Object.assign(mailing, { document: loading(() => medicalDocsService.getMedicalDocsDetail(id)), goBack: () => leavePage(goBack) })
}
export type MedicalDocShareCtrl = ReturnType<typeof MedicalDocShareCtrl>
