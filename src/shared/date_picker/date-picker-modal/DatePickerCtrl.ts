/*
 * Builds the state of a date dialog from the data its opener passes, and closes the dialog with
 * the date chosen. The choice lives in `formData`, apart from the `date` that came in.
 */
import type { Moment, MomentInput } from 'moment'
import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { useForm } from '../../forms/useForm'
import type { DatePickerOptions } from '../dateOptions'

export interface PickerData { datePickerOptions?: DatePickerOptions, date?: MomentInput, mask?: string, format?: string }
interface Inputs { data: PickerData, modalInstance: ModalInstance<Moment | undefined> }

export function DatePickerCtrl(_services: Services, { data, modalInstance }: Inputs) {
  const vm = reactive({
    ...data,
    dateForm: useForm(),
    formData: { date: data.date },
    // Reads the date when called, so the latest choice is returned.
    close: () => modalInstance.close(vm.formData.date as Moment),
  })
  return vm
}
export type DatePickerCtrl = ReturnType<typeof DatePickerCtrl>
