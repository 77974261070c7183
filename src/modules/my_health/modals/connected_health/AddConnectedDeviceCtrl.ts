import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { useForm } from '@/shared/forms/useForm'

const { BAD_REQUEST } = OV_CONSTANTS.settings
interface DeviceRow { id: number, name: string, use?: number }
const failure = () => translateMarkup(
  'An error occurred while adding connected devices. [[aTag]] Please refresh [[aTagEnd]]. If problem persists, please contact us at [[email]].')

/** Devices that members miss among those on offer. */
export function AddConnectedDeviceCtrl({ myHealthService }: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const keyOf = ({ name, use }: DeviceRow) => name && use ? `${name.trim().toLowerCase()} ${use}` : undefined
  const vm = reactive({
    form: useForm(),
    choices: loading(async () => (await myHealthService.getWellnessChoices()).choices),
    rows: [{ id: 1, name: '' }] as DeviceRow[],
    /** Rows that repeat an earlier one. */
    duplicates: computed((): number[] => vm.rows
      .filter((row, index) => keyOf(row) && vm.rows.findIndex((one) => keyOf(one) === keyOf(row)) < index).map(({ id }) => id)),
    sending: sending(failure, { outcomes: { [BAD_REQUEST]: showRefusals } }),
    add: () => { vm.rows.push({ id: vm.rows.at(-1)!.id + 1, name: '' }) },
    remove: (id: number) => { vm.rows = vm.rows.filter((row) => row.id !== id) },
    submit,
  })

  function submit() {
    const [repeated] = vm.duplicates
    if (repeated) return vm.form.fields[`device_name_${repeated}`]?.element()?.focus()
    const devices = vm.rows.map(({ name, use }) => ({ device_name: name, wellness_type: use! }))
    return vm.sending.send(() => myHealthService.addConnectedDevices(devices), () => {
      modalInstance.close()
      void router.stateService.reload()
    })
  }
  /** The platform refuses row by row. */
  function showRefusals({ response }: ApiError) {
    let isToldThere = false
    const body = response.data as { data?: unknown } | undefined
    const refusals = body?.data ?? body
    if (Array.isArray(refusals)) {
      (refusals as { device_name?: string[] }[]).forEach(({ device_name }, index) => {
        if (!device_name?.[0]) return
        isToldThere = true
        vm.form.setError(`device_name_${vm.rows[index]!.id}`, device_name[0])
      })
    }
    return isToldThere ? undefined : failure()
  }
  return vm
}
export type AddConnectedDeviceCtrl = ReturnType<typeof AddConnectedDeviceCtrl>
