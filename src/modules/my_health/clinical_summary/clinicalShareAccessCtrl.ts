import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { shareAccess } from '@/shared/mailed_password/shareAccess'

/** A health summary, for the person with whom it was shared. */
export function clinicalShareAccessCtrl({ clinicalSummaryService }: Services, { params }: ScreenInputs) {
  const shareId = Number(params.shareId)
  return shareAccess({
    heading: translate('Health Summary'), documentTitle: translate('Health Summary document.'), size: 450,
    unknown: OV_CONSTANTS.settings.BAD_REQUEST,
    detail: () => clinicalSummaryService.clinicalSummaryShareDetail(shareId),
    access: (password) => clinicalSummaryService.clinicalSummaryShareAccess({
      clinical_summary_share_id: shareId, clinical_summary_share_password: password,
    }).then(({ clinical_summary_pdf }) => clinical_summary_pdf),
  })
}
