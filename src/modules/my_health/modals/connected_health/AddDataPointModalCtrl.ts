import { computed, reactive, watch } from 'vue'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalOf } from '@/core/rest/refusals'
import { additions } from '@/core/sending/additions'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { numberOf } from '@/core/texts/numberOf'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import type { WellnessDataPoint, WellnessReading } from '../../connected_health/wellness'
import { dataPoint, heightOf, pointKind, timeProblems } from './dataPoint'
import type { PointEntry } from './dataPoint'

interface Inputs { activeView: string, modalInstance: ModalInstance }

/** A reading that the member enters by hand. */
export function AddDataPointModalCtrl(services: Services, { activeView, modalInstance }: Inputs) {
  const { commonUtils, myHealthService } = services
  const kind = pointKind(activeView)
  const wellnessTitle = translate(kind?.title ?? '')
  const form = useForm()
  /** After a lost answer, finds the new reading. Activities can't be found: each is part of several readings. */
  const added = !kind || kind.form === 'activity' ? undefined : additions(() => myHealthService.getAllData(kind.path))

  const entry: PointEntry = reactive({ measure: 'Farenheit', isMainSleep: false })
  const vm = reactive({
    kind, entry, wellnessTitle, form,
    asksForCalories: activeView === 'calories',
    dates: commonUtils.getDateConfig({ maxDate: moment().endOf('day') }),
    activities: kind?.form === 'activity' ? loading(() => myHealthService.getActivityTypeChoices()) : undefined,
    saving: sending(failure, { form }),
    isHeightWrong: computed((): boolean =>
      entry.feet !== undefined && entry.inches !== undefined && (heightOf(entry) < kind!.min! || heightOf(entry) > kind!.max!)),
    save,
    cancel: () => modalInstance.dismiss(),
  })
  // The clock goes on while the form is open, so check the times at every change and when sending.
  function areTimesRight() {
    const problems = Object.entries(timeProblems(entry))
    for (const [field, problem] of problems) form.setError(field, problem)
    return !problems.some(([, problem]) => problem)
  }
  watch(() => [entry.date, entry.time, entry.endTime], areTimesRight)

  /** Distance and unit need each other. As a chosen unit can't be cleared, a distance of 0 is valid. */
  function isDistanceWhole() {
    const hasDistance = entry.distance != null
    if (hasDistance === !!entry.distanceUnit) return true
    form.setError(hasDistance ? 'unit' : 'distance', translate('This is required'))
    return false
  }

  function save() {
    if (!kind || !areTimesRight() || vm.isHeightWrong || !isDistanceWhole()) return
    const { path } = kind
    const point = dataPoint(kind.form, entry)
    const success = translate('Nice! You\'ve successfully added new data.')
    return vm.saving.send(() => myHealthService.addDataPoint(path, point), () => {
      modalInstance.close()
      commonUtils.showSuccessToast(success)
      // `about` is the whole entry, so one that is corrected after a lost answer counts as another reading.
    }, { about: JSON.stringify(point), success, ...added && { found: () => added.find((readings) => alike(readings, point)) } })
  }
  /**
   * Readings at the time of `point`, and with its value if the platform returns
   * that as entered. Sleep may come back with the time at which it ended.
   */
  function alike(readings: WellnessReading[] | null, point: WellnessDataPoint) {
    const start = moment.utc('timestamp' in point ? point.timestamp : point.start_time)
    const inBed = 'time_asleep' in point
      ? point.time_to_fall_asleep + point.time_asleep + point.time_awake + point.time_after_wakeup : 0
    const end = start.clone().add(inBed, 'minutes')
    const entered = 'time_asleep' in point ? point.time_asleep : kind!.form === 'value' && 'value' in point ? point.value : undefined
    return readings?.filter(({ timestamp, value }) => moment.utc(timestamp).isBetween(start, end, 'minute', '[]')
      && (entered === undefined || numberOf(value) === Number(entered)))
  }

  function failure(error: ApiError): string | Markup {
    // Except for activities and sleep, refusals with any status below 500 may give a reason.
    const isReading = kind!.form !== 'activity' && kind!.form !== 'sleep'
    const reason = isReading && error.status > 0 && error.status < 500
      && ['', ...Object.keys(form.fields)].map((field) => refusalOf(error, field)).find(Boolean)
    if (reason) return reason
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
