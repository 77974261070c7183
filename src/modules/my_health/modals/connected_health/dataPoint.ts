/*
 * Describes how each kind of reading is entered and turns an entry into what the platform expects.
 * `pointKind` gives the form and path for a view, and the form then decides in `dataPoint` which
 * fields of the shared `PointEntry` are read. Times are typed in local time and sent in UTC.
 * `timeProblems` checks them separately, so callers must run it before `dataPoint`, which checks
 * nothing itself.
 */
import type { Moment, MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { concatDateTime } from '@/shared/commonUtils/dates/concatDateTime'
import { toFarenheit } from '@/shared/commonUtils/text/toFarenheit'
import type { WellnessDataPoint, WellnessView } from '../../connected_health/wellness'
import type { Temperature } from '../../connected_health/wellnessDetail'

const { ISO_DATE_FORMAT, ISO_DATETIME_FORMAT } = OV_CONSTANTS
const INCHES = 12

export type PointForm = 'activity' | 'sleep' | 'blood-pressure' | 'temperature' | 'height' | 'value'
interface PointKind { title: string, form: PointForm, path: string, min?: number, max?: number, unit?: string }

/**
 * The type makes a lookup with an unknown view give undefined, while `satisfies` demands an entry
 * for every view except steps. Fitness and calories share a form and a path, as both are sent as
 * activities.
 */
const kinds: Partial<Record<string, PointKind>> = {
  bloodGlucose: { title: 'Blood Glucose', form: 'value', path: 'blood-glucose', min: 20, max: 500, unit: 'mg/dL' },
  bloodOxygen: { title: 'Blood Oxygen', form: 'value', path: 'blood-oxygen', min: 70, max: 100, unit: '%' },
  bmi: { title: 'BMI', form: 'value', path: 'bmi', min: 1, max: 100, unit: 'kg/m²' },
  bodyFat: { title: 'Body Fat', form: 'value', path: 'body-fat', min: 0, max: 50, unit: '%' },
  heartRate: { title: 'Heart Rate', form: 'value', path: 'heart-rate', min: 40, max: 250, unit: 'bpm' },
  height: { title: 'Height', form: 'height', path: 'height', min: 1, max: 100 },
  weight: { title: 'Weight', form: 'value', path: 'weight', min: 0, max: 500, unit: 'lbs' },
  waterConsumption: { title: 'Water Consumption', form: 'value', path: 'water-consumption', min: 1, max: 250, unit: 'oz' },
  temperature: { title: 'Temperature', form: 'temperature', path: 'temperature' },
  fitness: { title: 'Fitness / Steps', form: 'activity', path: 'activity' },
  calories: { title: 'Fitness / Calories', form: 'activity', path: 'activity' },
  sleep: { title: 'Sleep', form: 'sleep', path: 'sleep' },
  bloodPressure: { title: 'Blood Pressure', form: 'blood-pressure', path: 'blood-pressure' },
} satisfies Record<Exclude<WellnessView, 'steps'>, PointKind>
/** Steps are entered as part of an activity. */
export const pointKind = (view: string) => kinds[view === 'steps' ? 'fitness' : view]
/**
 * The limits are in the unit that the member types, before Celsius is converted for sending.
 */
export const TEMPERATURE_LIMITS: Record<Temperature, { min: number, max: number }> =
  { Farenheit: { min: 85, max: 120 }, Celsius: { min: 30, max: 48 } }

/** What members type; each kind of reading has some of it. */
export interface PointEntry {
  date?: MomentInput
  time?: Date | null
  endTime?: Date | null
  value?: number | null
  measure: Temperature
  feet?: number
  inches?: number
  activity?: number
  /**
   * Text as typed, perhaps with commas between thousands, which are taken out before sending.
   */
  steps?: string
  calories?: number | null
  distance?: number | null
  distanceUnit?: number
  isMainSleep: boolean
  toFallAsleep?: number | null
  toWakeUp?: number | null
  asleep?: number | null
  awake?: number | null
  heartRate?: number | null
  systolic?: number | null
  diastolic?: number | null
}
/**
 * A missing part counts as 0, so 5 feet alone are 60 inches, and 5 feet 7 inches are 67.
 */
export const heightOf = ({ feet = 0, inches = 0 }: PointEntry) => feet * INCHES + inches

/**
 * `utc()` changes the moment it is called on, hence the clone. Without it, `activityOf` would read
 * an offset of 0 after formatting the start.
 */
const utc = (time: Moment) => time.clone().utc().format(ISO_DATETIME_FORMAT)
/**
 * Leaves out an empty value but keeps 0: `given('calories', 0)` gives { calories: 0 }, and null
 * gives {}.
 */
const given = <Value>(name: string, value: Value | null | undefined | '') => value || value === 0 ? { [name]: value } : {}

/**
 * Start and end each depend on which times were entered. With only an end of 09:00, the activity
 * starts at 08:59:59. With neither, it starts at midnight UTC of the chosen day, with an offset of
 * 0.
 */
function activityOf(entry: PointEntry): WellnessDataPoint {
  const { activity, calories, date, distance, distanceUnit, endTime, steps, time } = entry
  // With only a start or an end the duration is unknown, so it counts as one second.
  const start = time ? concatDateTime(date, time)
    : endTime ? concatDateTime(date, endTime).subtract(1, 'second') : moment.utc(moment(date).format(ISO_DATE_FORMAT))
  // With only a start of 08:00, the end is 08:00:01.
  const end = endTime ? concatDateTime(date, endTime) : start.clone().add(1, 'second')
  return {
    activity_type: activity!, start_time: utc(start), end_time: utc(end),
    hapi_data: JSON.stringify({ timezone_offset_minutes: start.utcOffset() }),
    ...given('calories', calories), ...given('steps', steps && Number(steps.replaceAll(',', ''))),
    ...distance != null && { distance, unit: distanceUnit },
  }
}

/** The entry in the platform's format. */
export function dataPoint(form: PointForm, entry: PointEntry): WellnessDataPoint {
  // Activities go first, as they may lack the time that the timestamp below is made from.
  if (form === 'activity') return activityOf(entry)
  // The text is in UTC but loses its Z, as in 13:00:00.000, so whoever reads it back must parse it
  // as UTC.
  const timestamp = concatDateTime(entry.date, entry.time).toISOString().replace('Z', '')
  if (form === 'sleep') {
    return {
      main_sleep: entry.isMainSleep, time_to_fall_asleep: entry.toFallAsleep!, time_after_wakeup: entry.toWakeUp!,
      time_asleep: entry.asleep!, time_awake: entry.awake!, start_time: timestamp,
    }
  }
  if (form === 'blood-pressure') {
    // The heart rate is optional and is left out if empty, unlike the two pressures.
    return { ...given('heart_rate_value', entry.heartRate), systolic: entry.systolic!, diastolic: entry.diastolic!, timestamp }
  }
  // Heights go out in inches and temperatures in Fahrenheit, whatever unit was typed.
  const value = form === 'height' ? heightOf(entry)
    : form === 'temperature' && entry.measure === 'Celsius' ? toFarenheit(entry.value!) : entry.value!
  return { value, timestamp }
}

/** Messages for impossible times, by field. Both times are on the same day. */
export function timeProblems({ date, endTime, time }: PointEntry, now: MomentInput = moment()) {
  // Compares only on the current day; a later date isn't reported here.
  const isAhead = (at?: Date | null) => !!date && !!at && moment(date).isSame(now, 'day') && concatDateTime(date, at).isAfter(now)
  // Equal times are accepted, as only an earlier end counts as reversed.
  const isReversed = !!date && !!time && !!endTime && concatDateTime(date, endTime).isBefore(concatDateTime(date, time))
  // Both fields are always present, with '' for no problem, so a caller that passes them on also
  // clears old messages. If the end is both in the future and before the start, the first message
  // wins.
  return {
    start_time: isAhead(time) ? translate('Start time can\'t be future time.') : '',
    end_time: isAhead(endTime) ? translate('End time can\'t be future time')
      : isReversed ? translate('End time can\'t be less than start time') : '',
  }
}
