/*
 * Shares the explanation of benefits for one claim from a dialog. `claimOf` decides whether the
 * claim goes out as a numeric id or as its own number, and the request joins that with the details
 * of the person that `mailDocument` passes to `share`. The `shared` callback closes the dialog.
 */
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { mailDocument } from '@/shared/mailed_password/mailDocument'

export interface SharedClaim {
  /** An id, or the claim's own number. */
  claimID: string
  /**
   * With true, even a number made of digits alone stays a text: '5120' is sent as '5120', not as
   * 5120.
   */
  isClaimNumber: boolean
  docName: string
}

/** Anything but digits is a claim number, even without `isClaimNumber`. */
export const claimOf = ({ claimID, isClaimNumber }: Pick<SharedClaim, 'claimID' | 'isClaimNumber'>) =>
  isClaimNumber || !/^\d+$/.test(claimID)
    ? { claim: claimID, is_claim_number: true } : { claim: Number(claimID), is_claim_number: null }

/** Mails somebody the explanation of one claim. */
export function eobDocShareCtrl(
  { claimsFinancialsService }: Services, { docName, modalInstance, ...claim }: SharedClaim & { modalInstance: ModalInstance },
) {
  const mailing = mailDocument({
    question: {
      heading: translate('Share Explanation of Benefit'),
      warning: translate('You are about to share your explanation of benefit (EOB) document for a claim. Your EOB contains Protected Health Information (PHI).'),
    },
    // `claimOf` is spread last, so its two fields win over fields of the same name in `person`.
    share: (person) => claimsFinancialsService.eobDocShare({ ...person, ...claimOf(claim) }),
    failure: translateMarkup(
      'An error occurred while sharing eob docs. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'),
    shared: () => modalInstance.close(),
  })
  return Object.assign(mailing, { docName })
}
export type eobDocShareCtrl = ReturnType<typeof eobDocShareCtrl>
