import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import { showSnackBar } from '@/shared/snack_bar/showSnackBar'
import { alertOf, reminderOf } from '../medication_reminders/reminderForm'
import type { MedicationAlert } from '../medicineRecords'

interface Inputs {
  memberPharmaceuticalId: number
  pharmaceuticalName: string
  editMode: boolean
  alertData: MedicationAlert & { instructionForUse?: string | null } | null
  modalInstance: ModalInstance
}

/** Sets when a medicine is taken. Closed once that has changed. */
export function MedicationSetReminderModalCtrl(
  { commonUtils, medicPharmaciesService }: Services,
  { alertData, editMode, memberPharmaceuticalId, modalInstance, pharmaceuticalName }: Inputs,
) {
  const vm = reactive({
    pharmaceuticalName, editMode, form: useForm(),
    reminder: reminderOf(alertData, alertData?.instructionForUse),
    isRemoving: false,
    error: undefined as string | undefined,
    submit, remove,
    cancel: () => modalInstance.dismiss(),
  })

  /** What was entered stays until it is saved. */
  async function submit() {
    vm.error = undefined
    try {
      await medicPharmaciesService.addEditMedicineReminder(memberPharmaceuticalId, { ...alertOf(vm.reminder)!, prescription_fill: {} })
      modalInstance.close()
    } catch (error) {
      vm.error = Object.values(refusalsOf(error))[0] ?? translate('Your reminder could not be saved. Please try again.')
    }
  }

  function remove() {
    commonUtils.confirmationModal(
      translate('Are you sure you want to delete this reminder for [[name]]?', { name: pharmaceuticalName }),
      translate('Yes'), translate('Cancel'),
    ).result.then(async () => {
      vm.isRemoving = true
      try {
        await medicPharmaciesService.removeMedicineReminder(memberPharmaceuticalId)
        commonUtils.showSuccessToast(translate('Reminder has been deleted successfully.'))
      } catch {
        showSnackBar(translate('An error occurred while removing the reminder.'))
      }
      modalInstance.close()
    }, () => {})
  }
  return vm
}
export type MedicationSetReminderModalCtrl = ReturnType<typeof MedicationSetReminderModalCtrl>
