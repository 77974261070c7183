/*
 * Backs a dialog that offers lab portals: it keeps the one picked and hands it to the dialog's
 * opener on closing, while dismissing passes nothing.
 */
import { reactive } from 'vue'
import type { Loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { LabPortalChoice } from '../labs/lab'

interface Inputs { portals: Loading<LabPortalChoice[]>, modalInstance: ModalInstance<LabPortalChoice> }

/** Closes with the lab whose records the member wants. */
export function LabsPortalAuthModal(_: Services, { modalInstance, portals }: Inputs) {
  const vm = reactive({
    portals,
    chosen: undefined as LabPortalChoice | undefined,
    // Reads `chosen` at the time of the call, so the latest pick counts.
    getMedicalRecord: () => modalInstance.close(vm.chosen),
    close: () => modalInstance.dismiss(),
  })
  return vm
}
export type LabsPortalAuthModal = ReturnType<typeof LabsPortalAuthModal>
