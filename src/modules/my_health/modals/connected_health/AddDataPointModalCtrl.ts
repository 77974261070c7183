import { computed, reactive, watch } from 'vue'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { showRefusals } from '@/shared/forms/showRefusals'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import { dataPoint, heightOf, pointKind, timeProblem } from './dataPoint'
import type { PointEntry } from './dataPoint'

interface Inputs { activeView: string, modalInstance: ModalInstance }

/** One reading that the member enters by hand. Closes when it is saved. */
export function AddDataPointModalCtrl(services: Services, { activeView, modalInstance }: Inputs) {
  const { commonUtils, myHealthService } = services
  const kind = pointKind(activeView)
  const wellnessTitle = translate(kind?.title ?? '')

  const entry: PointEntry = reactive({ measure: 'Farenheit', isMainSleep: false })
  const vm = reactive({
    kind, entry, wellnessTitle,
    asksForCalories: activeView === 'calories',
    form: useForm(),
    dates: commonUtils.getDateConfig({ maxDate: moment().endOf('day') }),
    activities: kind?.form === 'activity' ? loading(() => myHealthService.getActivityTypeChoices()) : undefined,
    apiError: kind ? undefined as string | Markup | undefined : translate('Sorry, the data point you have requested is not available.'),
    timeProblem: undefined as string | undefined,
    isHeightWrong: computed((): boolean =>
      entry.feet !== undefined && entry.inches !== undefined && (heightOf(entry) < kind!.min! || heightOf(entry) > kind!.max!)),
    save,
    cancel: () => modalInstance.dismiss(),
  })
  // The clock goes on while the form is open, so it is looked at when something changes and when it is sent.
  const checkTimes = () => { vm.timeProblem = timeProblem(entry) }
  watch(() => [entry.date, entry.time, entry.endTime], checkTimes)

  /** A distance needs its unit, and the other way round. */
  function isDistanceWhole() {
    const { distance, distanceUnit } = entry
    if (!!distance === !!distanceUnit) return true
    vm.form.setError(distance ? 'unit' : 'distance', translate('This is required'))
    return false
  }

  async function save() {
    checkTimes()
    if (!kind || vm.timeProblem || vm.isHeightWrong || !isDistanceWhole()) return
    vm.apiError = undefined
    try {
      await myHealthService.addDataPoint(kind.path, dataPoint(kind.form, entry))
    } catch (error) {
      const isExpected = commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)
      vm.apiError = showRefusals(vm.form, error) ?? (isExpected || !vm.form.valid ? undefined : failure())
      return
    }
    modalInstance.close()
    commonUtils.showSuccessToast(translate('Nice! You\'ve successfully added new data.'))
  }
  function failure() {
    if (kind!.form === 'sleep') {
      return translateMarkup('An error occurred while adding data point. [[linkStart]]Please Refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')
    }
    return kind!.form === 'activity' || kind!.form === 'blood-pressure'
      ? translate('An error occurred while trying to save your [[wellnessTitle]]. Your [[wellnessTitle]] did not save.', { wellnessTitle })
      : translate('An error occurred while saving your [[wellnessTitle]] data point. The data point did not save.', { wellnessTitle })
  }
  return vm
}
export type AddDataPointModalCtrl = ReturnType<typeof AddDataPointModalCtrl>
