/*
 * Toggles the archive state of one member plan and reloads the insurer list afterwards. The
 * confirm step sends the toggle, and on success the dialog records the event, closes and returns
 * to the list. If the answer is lost, the plan is read again to see whether its state has flipped.
 * Failures become a text for the member, chosen by status code.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { MemberInsurance } from '../insurance/insurancePayorsService'
import { returnTo } from '../insurance/returnTo'

const { BAD_REQUEST, NOT_FOUND } = OV_CONSTANTS.settings

/** Asks before a plan goes into the archive, or comes out of it. */
export function InsurancePayorArchiveCtrl(
  { insurancePayorsService, mixPanelService, payorService, profileService }: Services,
  { insurance, modalInstance }: { insurance: MemberInsurance, modalInstance: ModalInstance },
) {
  const { archived, is_current_plan, member_payor_archived, member_plan_id } = insurance
  const archiving = sending(failure)

  // The profile cache is refreshed as part of the request, before the success steps run.
  function confirm() {
    return archiving.send(() => payorService.toggleMemberPlanArchive(member_plan_id).then(learn), () => {
      mixPanelService.trackEvent('Insurance Payor Archived')
      modalInstance.close()
      void returnTo('insurance_payors', { reload: true })
    }, { found, success: translate(archived ? 'Your plan is no longer archived.' : 'Your plan has been archived.') })
  }
  // The refresh runs in the background, and its failure is swallowed because the archive change
  // itself has already worked.
  function learn() {
    if (is_current_plan || member_payor_archived) profileService.refreshProfileCache().catch(() => {})
  }
  /** Checks after a lost answer whether the change worked. The platform only toggles the archive, so another try could undo it. */
  async function found() {
    const plan = await insurancePayorsService.getInsurancePlanDetails(member_plan_id)
    // The negations treat a missing flag like false. A plan opened with archived false and now
    // read as true gives false === true, so the code goes on and reports success; an unchanged
    // plan yields undefined.
    if (!plan.archived === !archived) return
    // With the answer lost, the refresh chained to the toggle never ran, so it is made up for
    // here.
    learn()
    return plan
  }

  function failure({ response, status }: ApiError) {
    if (status === NOT_FOUND) return translate('Member payor could not be found.')
    if (status !== BAD_REQUEST) {
      return translateMarkup(
        'An error occurred while updating member plan. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
    }
    // The server's own message wins; a missing body or an empty message falls back to the fixed
    // text.
    const { message } = (response.data ?? {}) as { message?: string }
    return message || translate(member_payor_archived
      ? 'Member payor is expired and cannot be unarchived' : 'Member payor is expired and cannot be archived')
  }
  return {
    title: archived ? 'Unarchive Plan' : 'Archive Plan', isArchived: archived, archiving, confirm, cancel: () => modalInstance.dismiss(),
  }
}
export type InsurancePayorArchiveCtrl = ReturnType<typeof InsurancePayorArchiveCtrl>
