import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import type { Markup } from '@/core/texts/markup'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import { withAgain } from '../clinicalForms'

const { BAD_REQUEST } = OV_CONSTANTS.settings
interface DeviceRow { id: number, name: string, use?: number }

/** Devices that members miss among those on offer. */
export function AddConnectedDeviceCtrl({ commonUtils, myHealthService }: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const keyOf = ({ name, use }: DeviceRow) => name && use ? `${name.trim().toLowerCase()}${use}` : undefined
  const vm = reactive({
    form: useForm(),
    choices: loading(async () => (await myHealthService.getWellnessChoices()).choices),
    rows: [{ id: 1, name: '' }] as DeviceRow[],
    /** Rows that repeat an earlier one. */
    duplicates: computed((): number[] => vm.rows
      .filter((row, index) => keyOf(row) && vm.rows.findIndex((one) => keyOf(one) === keyOf(row)) < index).map(({ id }) => id)),
    apiError: undefined as Markup | undefined,
    add: () => { vm.rows.push({ id: vm.rows.at(-1)!.id + 1, name: '' }) },
    remove: (id: number) => { vm.rows = vm.rows.filter((row) => row.id !== id) },
    submit,
  })

  async function submit() {
    if (vm.duplicates.length) return
    vm.apiError = undefined
    try {
      await myHealthService.addConnectedDevices(vm.rows.map(({ name, use }) => ({ device_name: name, wellness_type: use! })))
    } catch (error) {
      return showFailure(error as ApiError)
    }
    modalInstance.close()
    void router.stateService.reload()
  }
  /** The platform refuses row by row. */
  function showFailure(error: ApiError) {
    const body = error.response?.data as { data?: unknown } | undefined
    const refusals = body?.data ?? body
    if (error.status === BAD_REQUEST && Array.isArray(refusals)) {
      (refusals as { device_name?: string[] }[]).forEach(({ device_name }, index) => {
        if (device_name?.[0]) vm.form.setError(`device_name_${vm.rows[index]!.id}`, device_name[0])
      })
    }
    const isExpected = commonUtils.getExpectedExceptionStatusCodes().includes(error.status)
    if (vm.form.valid && !isExpected) vm.apiError = withAgain('An error occurred while adding connected devices.')
  }
  return vm
}
export type AddConnectedDeviceCtrl = ReturnType<typeof AddConnectedDeviceCtrl>
