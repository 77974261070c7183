import { translate } from '@/core/texts/texts'
import moment from '@/core/texts/moment'
import type { DayCode, MedicationAlert, MedicationAlertSubmission } from '../medicineRecords'

export type Frequency = 'Every Day' | 'Specific Days' | 'Days Interval'

/** When a medicine is taken, as the member enters it. */
export interface ReminderForm {
  frequency?: Frequency
  /** In days. */
  interval?: number
  repeatDays: DayCode[]
  timesPerDay?: number
  /** Such as "08:15"; an empty one isn't chosen yet. */
  dayTime: string[]
  instructionsForUse: string
  isNotifyRefill: boolean
  isNotifyMedication: boolean
}

const CODES: Record<Frequency, number> = { 'Every Day': 3, 'Specific Days': 2, 'Days Interval': 3 }
const QUARTERS = 96

export const frequencies = () => (Object.keys(CODES) as Frequency[]).map((id) => ({ id, text: translate(id) }))
export const weekdays: { id: DayCode, text: string }[] = [
  { id: 'SU', text: 'SUNDAY' }, { id: 'MO', text: 'MONDAY' }, { id: 'TU', text: 'TUESDAY' }, { id: 'WE', text: 'WEDNESDAY' },
  { id: 'TH', text: 'THURSDAY' }, { id: 'FR', text: 'FRIDAY' }, { id: 'SA', text: 'SATURDAY' },
]

export const newReminder = (instructionsForUse = ''): ReminderForm =>
  ({ repeatDays: [], dayTime: [], instructionsForUse, isNotifyRefill: true, isNotifyMedication: true })

/** The form for a saved reminder, or for a new one if there is none. */
export function reminderOf(alert?: MedicationAlert | null, instructions?: string | null): ReminderForm {
  if (!alert?.frequency) return newReminder(instructions ?? '')
  const { day_time, frequency, interval, medication_alert, refill_alert, week_days } = alert
  const dayTime = [...day_time ?? []]
  return {
    frequency: frequency === CODES['Specific Days'] ? 'Specific Days'
      : frequency === CODES['Days Interval'] && (interval ?? 1) > 1 ? 'Days Interval' : 'Every Day',
    interval: interval ?? undefined, repeatDays: [...week_days ?? []], dayTime, timesPerDay: dayTime.length || undefined,
    instructionsForUse: instructions ?? '', isNotifyRefill: !!refill_alert, isNotifyMedication: !!medication_alert,
  }
}

/** The reminder as it is sent; undefined without a frequency. */
export function alertOf(form: ReminderForm): MedicationAlertSubmission | undefined {
  const { dayTime, frequency, instructionsForUse, interval, isNotifyMedication, isNotifyRefill, repeatDays } = form
  if (!frequency) return undefined
  return {
    device_timezone: moment.tz.guess(), medication_alert: isNotifyMedication, refill_alert: isNotifyRefill,
    frequency: CODES[frequency], day_time: [...dayTime], instructions_for_use: instructionsForUse,
    interval: frequency === 'Days Interval' ? interval! : 1,
    ...frequency === 'Specific Days' ? { repeat_days: [...repeatDays] } : {},
  }
}

/** `overNewest` merges these fields as one, as they belong together. The instructions are merged on their own. */
export const SCHEDULE = ['frequency', 'interval', 'repeat_days', 'day_time', 'timesPerDay']

export function setTimesPerDay(form: ReminderForm, count: number) {
  form.timesPerDay = count
  form.dayTime = Array.from({ length: count }, (_, index) => form.dayTime[index] ?? '')
}

const quarterHours = Array.from({ length: QUARTERS }, (_, index) =>
  `${String(Math.floor(index / 4)).padStart(2, '0')}:${String(index % 4 * 15).padStart(2, '0')}`)

/** Choices for one time field: quarter hours that no other field has, and its own time, whatever it is. */
export function timesFor({ dayTime }: Pick<ReminderForm, 'dayTime'>, index: number) {
  const own = dayTime[index]
  return [...new Set([...quarterHours, ...own ? [own] : []])].sort()
    .filter((time) => time === own || !dayTime.includes(time))
    // UTC: local time lacks an hour when clocks go forward.
    .map((id) => ({ id, text: moment.utc(id, 'HH:mm').format('hh:mm a') }))
}
