import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { shareAccess } from '@/shared/mailed_password/shareAccess'

/** Shows a signed release to the person it was shared with. */
export function MedicalRecordShareAccessCtrl({ doctorsService }: Services, { params }: ScreenInputs) {
  const shareId = Number(params.shareId)
  return shareAccess({
    heading: translate('Medical Record Authorization'), documentTitle: translate('Medical Record Authorization'),
    documentHeading: translate('Authorization for Release of Health Information in Electronic Form'),
    detail: () => doctorsService.medicalDocumentShareDetail(shareId),
    access: (password) => doctorsService.medicalRecordDocumentShareAccesscheck({
      member_connection_authorization_share: shareId, member_connection_authorization_share_password: password,
    }).then(({ authorization_pdf }) => authorization_pdf),
  })
}
