import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latestTarget } from '@/core/guard'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { failureText } from '@/modules/insurance/failureText'
import type { MemberInsurance } from '@/modules/insurance/insurancePayorsService'
import { returnTo } from '@/modules/insurance/returnTo'
import type { ModalInstance } from '@/shared/modal/modalService'

const { BAD_REQUEST, NOT_FOUND } = OV_CONSTANTS.settings

/** Asks before a plan goes into the archive, or comes out of it. */
export function InsurancePayorArchiveCtrl(
  { mixPanelService, payorService, profileService }: Services,
  { insurance, modalInstance }: { insurance: MemberInsurance, modalInstance: ModalInstance },
) {
  const vm = reactive({
    title: insurance.archived ? 'Unarchive Plan' : 'Archive Plan',
    isArchived: insurance.archived,
    isSaving: false,
    error: undefined as string | Markup | undefined,
    confirm,
    cancel: () => modalInstance.dismiss(),
  })

  async function confirm() {
    vm.isSaving = true
    vm.error = undefined
    const page = latestTarget
    try {
      await payorService.toggleMemberPlanArchive(insurance.member_plan_id)
    } catch (error) {
      vm.error = messageOf(error as ApiError)
      vm.isSaving = false
      return
    }
    modalInstance.close()
    if (latestTarget === page) void returnTo('insurance_payors', { reload: true })
    if (insurance.is_current_plan || insurance.member_payor_archived) profileService.refreshProfileCache().catch(() => {})
    mixPanelService.trackEvent('Insurance Payor Archived')
  }

  function messageOf(error: ApiError) {
    if (error.status === NOT_FOUND) return translate('Member payor could not be found.')
    if (error.status !== BAD_REQUEST) {
      return failureText(error, translateMarkup(
        'An error occurred while updating member plan. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'))
    }
    const { message } = (error.response.data ?? {}) as { message?: string }
    return message || translate(insurance.member_payor_archived
      ? 'Member payor is expired and cannot be unarchived' : 'Member payor is expired and cannot be archived')
  }
  return vm
}
export type InsurancePayorArchiveCtrl = ReturnType<typeof InsurancePayorArchiveCtrl>
