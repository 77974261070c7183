/*
 * Lists the kinds of data that one source delivers, each with a switch for importing and one for
 * being the primary source, plus a switch over all imports. The two switches of a row depend on
 * each other, so each request sends both values, and the other switch follows once it has
 * succeeded. `hasChanged` collects whether anything was saved, and is reported once when the
 * dialog goes away.
 */
import { computed, getCurrentScope, onScopeDispose, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { usePreference } from '@/core/sending/usePreference'
import { translateMarkup } from '@/core/texts/markup'
import type { HealthDataSource, WellnessDeviceEntry } from '@/modules/my_health/connected_health/wellness'
import { sourcesOf } from '@/modules/my_health/connected_health/wellnessKinds'

const { WELLNESS_DEVICE_DATA_TYPES: TYPE } = OV_CONSTANTS
const TITLES: Record<keyof typeof TYPE, string[]> = {
  ACTIVITY: ['Steps', 'Calories Burned'], BLOOD_PRESSURE: ['Blood Pressure'], HEART_RATE: ['Heart Rate'], BODY_FAT: ['Body Fat'],
  SLEEP: ['Sleep'], BMI: ['BMI'], BLOOD_OXYGEN: ['Blood Oxygen'], HEIGHT: ['Height'], WEIGHT: ['Weight'], BLOOD_GLUCOSE: ['Glucose'],
  TEMPERATURE: ['Body Temperature'],
}
interface Inputs { source: HealthDataSource, mayRemove: boolean, modalInstance: ModalInstance<boolean> }

const importFailed = () => translateMarkup(
  'An error occurred while updating import data toggle. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')
const primaryFailed = () => translateMarkup(
  'An error occurred while updating preferred source. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')

/** Dialog about one source: which data it imports, and for which it is the primary source. Closes with true to remove the source. */
export function WellnessSourceDetailModalCtrl({ healthIDService }: Services, { mayRemove, modalInstance, source }: Inputs) {
  // The rows are built after an `await`, when Vue no longer knows the current scope. It is kept
  // here so that `switchesOf` can run in it and what it creates ends with the dialog.
  const scope = getCurrentScope()!
  let hasChanged = false
  // Today's values come from the primary sources, so they have to be loaded again.
  onScopeDispose(() => { if (hasChanged) Orvia.broadcast('sourcesChanged') })

  const vm = reactive({
    source, mayRemove,
    rows: loading(async () => {
      const entries = await healthIDService.getWellnessDevices({ source_member_id: source.id, get_single_data_type_source_flag: true })
      // At most one row for each kind, in the order of `TITLES`; kinds without an entry get none.
      return Object.entries(TITLES).flatMap(([type, titles]) =>
        sourcesOf(entries, TYPE[type as keyof typeof TYPE]).slice(0, 1).map((entry) => ({ titles, ...scope.run(() => switchesOf(entry))! })))
    }),
    /** Switches the import of all kinds of data. */
    importing: usePreference(async (import_data) => {
      await healthIDService.updateWellnessDevice(source.id, { import_data })
      hasChanged = true
      // `importing` has to be set before `primary.change`, which reads it: with the import already
      // off, it sends false for both. The other way round, it would send the import as still on.
      for (const { importing, isOnlySource, primary } of vm.rows.data!) {
        importing.load(import_data)
        if (!import_data && !isOnlySource && primary.isOn) void primary.change(false)
      }
    }, importFailed),
    remove: () => modalInstance.close(true),
  })

  /** A source can't be primary for data that it doesn't import, unless it is the only one. */
  function switchesOf({ id, import_data, is_single_data_type_source, primary: isPrimary }: WellnessDeviceEntry) {
    const isOnlySource = !!is_single_data_type_source
    const importing = usePreference(async (isOn) => {
      // With the import switched off, a primary source stays primary only if it is the only one;
      // with others around, both values are sent as false.
      const staysPrimary = primary.isOn && (isOn || isOnlySource)
      await healthIDService.updateWellnessDeviceDataType(id, { import_data: isOn, primary: staysPrimary })
      hasChanged = true
      primary.load(staysPrimary)
    }, importFailed)
    const primary = usePreference(async (isOn) => {
      // Becoming primary switches the import on. Giving it up leaves the import as it was.
      const comesIn = importing.isOn || isOn
      await healthIDService.updateWellnessDeviceDataType(id, { import_data: comesIn, primary: isOn })
      hasChanged = true
      importing.load(comesIn)
    }, primaryFailed)
    importing.load(!!import_data)
    primary.load(!!isPrimary)
    return { id, isOnlySource, importing, primary }
  }
  const areAllOn = computed(() => !!vm.rows.data?.every(({ importing }) => importing.isOn))
  // The switch for all follows the rows: one row off turns it off, the last one on turns it on.
  // While its own change is being sent, it isn't touched.
  watch(areAllOn, (areOn) => { if (!vm.importing.saving.isSending) vm.importing.load(areOn) })
  return vm
}
export type WellnessSourceDetailModalCtrl = ReturnType<typeof WellnessSourceDetailModalCtrl>
