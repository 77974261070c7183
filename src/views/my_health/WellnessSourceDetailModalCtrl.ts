import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import type { HealthDataSource, WellnessDeviceEntry } from '@/modules/my_health/connected_health/wellness'
import type { ModalInstance } from '@/shared/modal/modalService'

const { WELLNESS_DEVICE_DATA_TYPES: TYPE } = OV_CONSTANTS
const KINDS = [
  { type: TYPE.ACTIVITY, titles: ['Steps', 'Calories Burned'] }, { type: TYPE.BLOOD_PRESSURE, titles: ['Blood Pressure'] },
  { type: TYPE.HEART_RATE, titles: ['Heart Rate'] }, { type: TYPE.BODY_FAT, titles: ['Body Fat'] }, { type: TYPE.SLEEP, titles: ['Sleep'] },
  { type: TYPE.BMI, titles: ['BMI'] }, { type: TYPE.BLOOD_OXYGEN, titles: ['Blood Oxygen'] }, { type: TYPE.HEIGHT, titles: ['Height'] },
  { type: TYPE.WEIGHT, titles: ['Weight'] }, { type: TYPE.BLOOD_GLUCOSE, titles: ['Glucose'] }, { type: TYPE.TEMPERATURE, titles: ['Body Temperature'] },
]
interface Row { titles: string[], entry: WellnessDeviceEntry }
interface Inputs { source: HealthDataSource, modalInstance: ModalInstance<boolean> }

/** Which data of one source come in, and for which of them it is the primary one. Closes with true to remove it. */
export function WellnessSourceDetailModalCtrl({ healthIDService }: Services, { modalInstance, source }: Inputs) {
  const vm = reactive({
    source,
    rows: loading(async () => {
      const entries = await healthIDService.getWellnessDevices({ source_member_id: source.id, get_single_data_type_source_flag: true })
      return KINDS.flatMap(({ titles, type }): Row[] => entries[type]?.[0] ? [{ titles, entry: entries[type][0] }] : [])
    }),
    importsAll: computed((): boolean => (vm.rows.data ?? []).every(({ entry }) => entry.import_data)),
    apiError: undefined as Markup | undefined,
    changeImport, changePrimary, changeAllImports,
    remove: () => modalInstance.close(true),
  })

  const IMPORT_FAILED = 'An error occurred while updating import data toggle. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].'
  const PRIMARY_FAILED = 'An error occurred while updating preferred source. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].'

  /** The switches show it at once, and go back when it fails. */
  async function change(changes: [WellnessDeviceEntry, Partial<WellnessDeviceEntry>][], send: () => Promise<unknown>, failure: string) {
    const before = changes.map(([entry]) => ({ ...entry }))
    for (const [entry, change] of changes) Object.assign(entry, change)
    vm.apiError = undefined
    try {
      await send()
    } catch {
      changes.forEach(([entry], index) => { Object.assign(entry, before[index]) })
      vm.apiError = translateMarkup(failure)
    }
  }
  const save = ({ id, import_data, primary }: WellnessDeviceEntry) =>
    healthIDService.updateWellnessDeviceDataType(id, { import_data, primary })
  /** Data that don't come in can't be the primary ones, unless there are no others. */
  const staysPrimary = ({ is_single_data_type_source, primary }: WellnessDeviceEntry) => primary && is_single_data_type_source

  function changeImport(entry: WellnessDeviceEntry, import_data: boolean) {
    return change([[entry, { import_data, ...!import_data && { primary: staysPrimary(entry) } }]], () => save(entry), IMPORT_FAILED)
  }
  function changePrimary(entry: WellnessDeviceEntry, primary: boolean) {
    return change([[entry, { primary, ...primary && { import_data: true } }]], () => save(entry), PRIMARY_FAILED)
  }
  async function changeAllImports(import_data: boolean) {
    const entries = vm.rows.data!.map(({ entry }) => entry)
    const lost = import_data ? [] : entries.filter((entry) => entry.primary && !staysPrimary(entry))
    await change(entries.map((entry) => [entry, { import_data }]),
      () => healthIDService.updateWellnessDevice(source.id, { import_data }), IMPORT_FAILED)
    if (!vm.apiError) await Promise.all(lost.map((entry) => changeImport(entry, false)))
  }
  return vm
}
export type WellnessSourceDetailModalCtrl = ReturnType<typeof WellnessSourceDetailModalCtrl>
