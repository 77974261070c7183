/*
 * Removes one member from Kinfold by `kinfoldID`; the names serve for the messages alone. After a
 * successful request the dialog closes, a toast confirms the removal and the flow moves to its
 * final state.
 */
import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { addKinfoldTerm } from '@/shared/behaviours/addKinfoldTerm'
import { goToAddMemberFlowFinalSuccessState } from '../flow/endFlow'

interface Inputs { memberDetail: { first_name?: string, last_name?: string, kinfoldID: number }, modalInstance: ModalInstance }

/** Ends the sharing with somebody, on both sides. */
export function DeleteKinfoldMemberCtrl({ commonUtils, kinfoldService }: Services, { memberDetail, modalInstance }: Inputs) {
  const { first_name: firstName, kinfoldID, last_name: lastName } = memberDetail
  const term = addKinfoldTerm()
  const vm = reactive({
    firstName, lastName, removeKinfoldMember,
    removing: sending(() => translate(
      'An error occurred while removing [[kinfoldTerm]] member.', { kinfoldTerm: term.kinfoldTerm?.toLowerCase() })),
    dismiss: () => modalInstance.dismiss(),
  })

  function removeKinfoldMember() {
    const success = translate('[[ firstName ]] [[ lastName ]] has been removed from your [[ kinfoldTerm ]].', { firstName, lastName, ...term })
    // The steps in the second function belong to success. After a failure the dialog stays open,
    // and `removing` has the message for it.
    return vm.removing.send(() => kinfoldService.kinfoldMemberRemove(kinfoldID), () => {
      modalInstance.close()
      commonUtils.showSuccessToast(success, translate('Update successful'))
      goToAddMemberFlowFinalSuccessState()
    }, { success })
  }
  return vm
}
/**
 * Types and values have separate namespaces in TypeScript, so this type can share the function's
 * name. It describes the object that the function returns.
 */
export type DeleteKinfoldMemberCtrl = ReturnType<typeof DeleteKinfoldMemberCtrl>
