/*
 * Lets the member pick a reason for removing a connection, and fills in an earlier answer if there
 * is one. The reasons are loaded after the dialog opens and stay undefined until then.
 */
import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { ConnectionRemovalReason } from '@/shared/commonUtils/dialogs/connections/openRemoveConnectionModal'
import { useForm } from '@/shared/forms/useForm'
import type { RemovalReason } from '@/shared/records/portals'

export function RemoveConnectionReasonModalCtrl(
  { doctorsService }: Services, { answer, modalInstance }: { answer?: ConnectionRemovalReason, modalInstance: ModalInstance<ConnectionRemovalReason> },
) {
  const vm = reactive({
    form: useForm(),
    reasons: undefined as RemovalReason[] | undefined,
    reason: undefined as RemovalReason | undefined,
    other: answer?.other ?? '',
    reasonChanged: () => vm.form.reset(),
    save() {
      // Needs a chosen reason. Words typed for a reason that doesn't ask for them are dropped.
      const { id, extra_info_required: needsWords } = vm.reason!
      modalInstance.close({ reasonId: id, other: needsWords ? vm.other : '' })
    },
    // The opener gets false for a cancel and true when the reasons couldn't be loaded.
    cancel: () => modalInstance.dismiss(false),
  })

  doctorsService.getConnectionRemovalReasons().then((reasons) => {
    vm.reasons = reasons
    // Without an earlier answer no id matches, and nothing is preselected.
    vm.reason = reasons.find(({ id }) => id === answer?.reasonId)
  }, () => modalInstance.dismiss(true))
  return vm
}
export type RemoveConnectionReasonModalCtrl = ReturnType<typeof RemoveConnectionReasonModalCtrl>
