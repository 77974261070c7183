import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { shareAccess } from '@/shared/mailed_password/shareAccess'

/** One medical document, for the person with whom it was shared. */
export function medicalDocShareAccessCtrl({ medicalDocsService }: Services, { params }: ScreenInputs) {
  const shareId = Number(params.shareId)
  return shareAccess({
    heading: translate('Medical Document'), documentTitle: translate('Medical document.'), size: 450,
    detail: () => medicalDocsService.medicalDocShareDetail(shareId),
    access: (password) => medicalDocsService.medicalDocShareAccess({
      member_medical_doc_share: shareId, member_medical_doc_share_password: password,
    }).then(({ document }) => document),
  })
}
