/*
 * Loads the fill details and a price comparison of one medicine, and offers to stop the medicine
 * or add a refill. Either change closes the dialog with its outcome, so the opener learns which
 * one was made.
 */
import { computed, reactive } from 'vue'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import type { RefillOutcome } from '../medicationActionService'
import { pricesOf } from '../medicineRecords'
import type { DrugPrice } from '../medicineRecords'

interface Inputs { data: { name: string, memberPharmaceuticalId: number }, modalInstance: ModalInstance<RefillOutcome> }

/** Offers what to do about a medicine that runs out. `result` resolves only after a change. */
export function MedicationRefillModalCtrl(
  { commonUtils, medicationActionService, prescriptionService }: Services, { data: { memberPharmaceuticalId, name }, modalInstance }: Inputs,
) {
  const { STATES } = medicationActionService
  // The two loads are separate, one by the record's id and one by the medicine's name. `prices`
  // may refer to `vm` inside its own definition because a computed value is worked out only when
  // read.
  const vm = reactive({
    name,
    fill: loading(() => prescriptionService.getPrescriptionFillDetails(memberPharmaceuticalId)),
    comparison: loading(() => prescriptionService.goodRXPriceCompare({ name })),
    prices: computed((): DrugPrice[] => pricesOf(vm.comparison.data)),
    mayChange: mayChange('medication'),
    stopping: sending(() => translate('This medicine is still in your current list. Please try again.')),
    close: () => modalInstance.dismiss(),
    stopTaking, addRefill,
  })

  function stopTaking() {
    const success = translate('[[name]] is now in your past medicines.', { name })
    // The dialog closes only in the callback for success, so after a failure it stays open.
    return vm.stopping.send(() => prescriptionService.historicalPrescription(memberPharmaceuticalId), () => {
      commonUtils.showSuccessToast(success)
      modalInstance.close(STATES.MEMBER_PHARMACEUTICAL_MARKED_HISTORICAL)
    }, { success })
  }
  function addRefill() {
    // The outcome of the refill dialog closes this one, too. If that dialog is dismissed, the
    // empty handler takes the rejection and this one stays open.
    medicationActionService.openAddRefillModal(memberPharmaceuticalId).result.then(modalInstance.close, () => {})
  }
  return vm
}
export type MedicationRefillModalCtrl = ReturnType<typeof MedicationRefillModalCtrl>
