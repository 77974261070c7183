/*
 * Keeps the rows of a form in which members list devices by name and use, and sends them all in
 * one request. Edits must be reported through `noteChange`, as its counter decides which of two
 * equal rows is the duplicate. `submit` stops at the first duplicate and puts the focus there;
 * otherwise it sends the rows. If the platform refuses them, `showRefusals` matches its messages
 * to rows by their position in the list that was sent.
 */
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
interface DeviceRow {
  id: number
  name: string
  use?: number
  /** Number of the row's last change. Of two equal rows, the one that was changed later is the duplicate. */
  changed: number
}
const failure = () => translateMarkup(
  'An error occurred while adding connected devices. [[aTag]] Please refresh [[aTagEnd]]. If problem persists, please contact us at [[email]].')

/** Lets members name devices that they would like to connect, but can't yet. */
export function AddConnectedDeviceCtrl({ myHealthService }: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  // A row without a name or use has no key, so it never counts as a duplicate. Case and outer
  // spaces don't matter: ' Scale ' with use 2 gives 'scale 2'.
  const keyOf = ({ name, use }: DeviceRow) => name && use ? `${name.trim().toLowerCase()} ${use}` : undefined
  let changes = 0
  let sent: DeviceRow[] = []
  const vm = reactive({
    form: useForm(),
    choices: loading(async () => (await myHealthService.getWellnessChoices()).choices ?? []),
    rows: [{ id: 1, name: '', changed: 0 }] as DeviceRow[],
    duplicates: computed((): number[] => vm.rows
      .filter((row) => keyOf(row) && vm.rows.some((one) => keyOf(one) === keyOf(row) && one.changed < row.changed)).map(({ id }) => id)),
    sending: sending(failure, { outcomes: { [BAD_REQUEST]: showRefusals } }),
    // The last row has the highest id, so rows 1 and 3 are followed by 4.
    add: () => { vm.rows.push({ id: vm.rows.at(-1)!.id + 1, name: '', changed: 0 }) },
    noteChange: (row: DeviceRow) => { row.changed = ++changes },
    remove: (id: number) => { vm.rows = vm.rows.filter((row) => row.id !== id) },
    submit,
  })

  function submit() {
    const [repeated] = vm.duplicates
    if (repeated) return vm.form.fields[`device_name_${repeated}`]?.element()?.focus()
    // `remove` puts a new array into `vm.rows`, so this one keeps the positions that were sent,
    // even if a row is removed before the answer comes.
    sent = vm.rows
    const devices = sent.map(({ name, use }) => ({ device_name: name, wellness_type: use! }))
    return vm.sending.send(() => myHealthService.addConnectedDevices(devices), () => {
      modalInstance.close()
      void router.stateService.reload()
    })
  }
  function showRefusals({ response }: ApiError) {
    let isToldThere = false
    const body = response.data as { data?: unknown } | undefined
    const refusals = body?.data ?? body
    if (Array.isArray(refusals)) {
      (refusals as ({ device_name?: string | string[] } | null)[]).forEach((row, index) => {
        // The message may be a string or a list; of a list, the first one shows.
        const [text] = [row?.device_name].flat()
        if (!text) return
        isToldThere = true
        // With the refusals [null, { device_name: 'Too long' }], the message goes to the second
        // row that was sent, whatever its id.
        vm.form.setError(`device_name_${sent[index]?.id}`, text)
      })
    }
    return isToldThere ? undefined : failure()
  }
  return vm
}
export type AddConnectedDeviceCtrl = ReturnType<typeof AddConnectedDeviceCtrl>
