import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'
import { addKinfoldTerm } from '@/shared/behaviours/addKinfoldTerm'
import type { ModalInstance } from '@/shared/modal/modalService'
import { goToAddMemberFlowFinalSuccessState } from '../flow/endFlow'

interface Inputs { memberDetail: { first_name?: string, last_name?: string, kinfoldID: number }, modalInstance: ModalInstance<void> }

/** Ends the sharing with somebody, on both sides. */
export function DeleteKinfoldMemberCtrl({ commonUtils, kinfoldService }: Services, { memberDetail, modalInstance }: Inputs) {
  const { first_name: firstName, kinfoldID, last_name: lastName } = memberDetail
  const term = addKinfoldTerm()
  const vm = reactive({ firstName, lastName, ajaxLoading: false, error: '', removeKinfoldMember, dismiss: () => modalInstance.dismiss() })

  async function removeKinfoldMember() {
    vm.ajaxLoading = true
    vm.error = ''
    try {
      await kinfoldService.kinfoldMemberRemove(kinfoldID)
    } catch (error) {
      if (!commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) {
        vm.error = translate('An error occurred while removing [[kinfoldTerm]] member.', { kinfoldTerm: term.kinfoldTerm?.toLowerCase() })
      }
      return
    } finally {
      vm.ajaxLoading = false
    }
    modalInstance.close()
    kinfoldService.refreshKinfoldSwitchChoices().catch(() => {})
    commonUtils.showSuccessToast(
      translate('[[ firstName ]] [[ lastName ]] has been removed from your [[ kinfoldTerm ]].', { firstName, lastName, ...term }),
      translate('Update successful'))
    goToAddMemberFlowFinalSuccessState()
  }
  return vm
}
export type DeleteKinfoldMemberCtrl = ReturnType<typeof DeleteKinfoldMemberCtrl>
