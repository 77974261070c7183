/*
 * Edits one medicine's reminder in a form, and saves or removes it. Before a save, the wanted
 * reminder is combined with the newest one on the platform, measured against what was there when
 * the dialog opened. If an answer gets lost, the platform is asked again, and the dialog closes as
 * after a success if the change is found there.
 */
import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { overNewest } from '@/core/sending/overNewest'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { alertOf, reminderOf, SCHEDULE } from '../medication_reminders/reminderForm'
import type { MedicationAlert, MedicationAlertSubmission } from '../medicineRecords'

interface Inputs {
  memberPharmaceuticalId: number
  pharmaceuticalName: string
  editMode: boolean
  alertData: MedicationAlert & { instructionForUse?: string | null } | null
  modalInstance: ModalInstance
}

/** The reminder as a text to compare. Its lists are sorted, as the platform keeps days and times in its own order. */
const comparable = (alert?: MedicationAlertSubmission) =>
  JSON.stringify(alert, (_, value: unknown) => Array.isArray(value) ? [...value].sort() : value)

/** Sets or removes a medicine's reminder. `result` resolves only after a change. */
export function MedicationSetReminderModalCtrl(
  { commonUtils, medicPharmaciesService, prescriptionService }: Services,
  { alertData, editMode, memberPharmaceuticalId, modalInstance, pharmaceuticalName }: Inputs,
) {
  const form = useForm()
  const vm = reactive({
    pharmaceuticalName, editMode, form,
    reminder: reminderOf(alertData, alertData?.instructionForUse),
    saving: sending(() => translate('Your reminder could not be saved. Please try again.'), { form, mayRepeat: true }),
    removing: sending(() => translate('An error occurred while removing the reminder.')),
    submit, remove,
    cancel: () => modalInstance.dismiss(),
  })

  // The answer takes the same way through `reminderOf` and `alertOf` as the form's own data. Both
  // sides of a comparison therefore have the same shape, and further fields of the platform don't
  // make them differ.
  const ask = async (params = {}) => {
    const { alert, instructions_for_use } = await prescriptionService.getPrescriptionOverview(memberPharmaceuticalId, params)
    return alertOf(reminderOf(alert, instructions_for_use))
  }
  // Taken before the member can edit, as the starting point for telling their changes from those
  // made elsewhere. The same array serves each try to save.
  const before = [alertOf(vm.reminder)]
  /** After a lost answer: whether the platform has the wanted reminder. */
  const isKept = async (wanted?: MedicationAlertSubmission) => comparable(await ask({ ignore_error: true })) === comparable(wanted) || undefined

  function submit() {
    const wanted = alertOf(vm.reminder)!
    // Holds what was really sent, which may differ from `wanted` once newer data has been merged
    // in. `found` reads it only when called, and so compares the platform with the latest try.
    let alert = wanted
    async function save() {
      // A reminder removed elsewhere is set again.
      alert = await overNewest(before, wanted, ask, [SCHEDULE]) ?? wanted
      await medicPharmaciesService.addEditMedicineReminder(memberPharmaceuticalId, { ...alert, prescription_fill: {} })
    }
    return vm.saving.send(save, () => modalInstance.close(), {
      entry: wanted, correct: save, found: () => isKept(alert), success: translate('Your reminder has been saved.'),
    })
  }

  // Nothing is sent unless the member confirms. After a lost answer, `isKept(undefined)` checks
  // that no reminder is left: `JSON.stringify(undefined)` is itself undefined, so both sides are
  // equal just when `ask` gives undefined, too.
  function remove() {
    const success = translate('Reminder has been deleted successfully.')
    commonUtils.confirmationModal(
      translate('Are you sure you want to delete this reminder for [[name]]?', { name: pharmaceuticalName }),
      translate('Yes'), translate('Cancel'),
    ).result.then(() => vm.removing.send(() => medicPharmaciesService.removeMedicineReminder(memberPharmaceuticalId), () => {
      commonUtils.showSuccessToast(success)
      modalInstance.close()
    }, { found: () => isKept(undefined), success }), () => {})
  }
  return vm
}
export type MedicationSetReminderModalCtrl = ReturnType<typeof MedicationSetReminderModalCtrl>
