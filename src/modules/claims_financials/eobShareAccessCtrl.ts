/*
 * Lets the person a claim's explanation was shared with open it by password. The share's id from
 * the page's parameters goes into both requests: one reads the details of the share, the other
 * exchanges the password for the document. `shareAccess` receives them as callbacks, together with
 * the texts to show.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { shareAccess } from '@/shared/mailed_password/shareAccess'

/** The explanation of a claim, for the person it was shared with. */
export function eobShareAccessCtrl({ claimsFinancialsService }: Services, { params }: ScreenInputs) {
  const shareId = Number(params.shareId)
  return shareAccess({
    heading: translate('Explanation of Benefits'), documentTitle: translate('Explanation of Benefit (EOB) document for a claim.'),
    unknown: OV_CONSTANTS.settings.BAD_REQUEST, detail: () => claimsFinancialsService.eobDocShareDetail(shareId),
    // Hands on the `document` string alone, not the whole answer.
    access: (password) => claimsFinancialsService.eobDocShareAccess({
      eob_doc_share: shareId, eob_doc_share_password: password,
    }).then(({ document }) => document),
    failure: translateMarkup(
      'An error occurred while getting share details. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'),
  })
}
