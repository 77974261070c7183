import { OV_CONSTANTS } from '@/core/constants'
import { isAlike } from '@/core/sending/isAlike'
import { toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { timeAt } from '@/shared/forms/timeFormat'
import type { Choice } from '@/shared/records/choice'
import { deviceTimezone } from '../calendarFilter'
import type { CalendarEvent, CalendarEventBody, CalendarEventChoices, UpdateOption } from '../calendarRecords'

type Moment = moment.Moment

export interface EventForm {
  summary: string
  event_type?: number
  start_date?: Moment
  end_date?: Moment
  start_time?: Date
  end_time?: Date
  all_day: boolean
  is_recurring: boolean
  frequency?: number
  interval: number
  /** Unset until the member ticks days: a weekly event then repeats on the weekday of its start. */
  repeat_days?: number[]
  dtstart?: Moment
  ends: number
  occurrences_count?: number
  dtend?: Moment
  location: string
  notes: string
  alert_time_frame?: number
  status?: number
}

const {
  ALL_EVENT, CALENDAR_INTERVAL_TEXT, CALENDAR_START_END_TIME_GAP_MINUTES: LENGTH, CURRENT_EVENT, FOLLOWING_EVENT, ISO_DATE_FORMAT,
  TIME_FORMAT,
} = OV_CONSTANTS
export const ENDS = { never: 0, after: 1, on: 2 }
const WEEKLY = 'weekly'
const HALF_DAY = 12
/** `overNewest` takes all of these from the same version of the event, so that times and repetition fit. */
export const WHEN = [
  'start_date', 'start_time', 'end_date', 'end_time', 'all_day', 'is_recurring', 'frequency', 'interval', 'repeat_days', 'dtstart', 'ends',
  'occurrences_count', 'dtend',
]

/** Id of the choice "Weekly", found by its English text or, if that is translated, by the known id. */
export const weeklyOf = ({ frequency_choices }: CalendarEventChoices) => (
  frequency_choices.find(({ display_text }) => display_text.toLowerCase() === WEEKLY)
  ?? frequency_choices.find(({ id }) => (CALENDAR_INTERVAL_TEXT as Record<string, string>)[id] === 'week'))?.id
const weekdayOf = (date: Moment | undefined, { weekday_choices }: CalendarEventChoices) => weekday_choices[moment(date).isoWeekday() - 1]!.id
export const repeatDaysOf = ({ repeat_days, start_date }: EventForm, choices: CalendarEventChoices) =>
  repeat_days?.length ? choices.weekday_choices.flatMap(({ id }) => repeat_days.includes(id) ? id : []) : [weekdayOf(start_date, choices)]
const idOf = (choices: Choice[], text?: string) => choices.find(({ display_text }) => isAlike(display_text, text))?.id

const clockOf = (time: Moment) => timeAt(time.hours(), time.minutes())

export function newEvent({ default_alert_time_frame, default_status }: CalendarEventChoices, now = moment()): EventForm {
  const end = now.clone().add(LENGTH, 'minutes')
  return {
    summary: '', start_date: now.clone(), end_date: end.clone(), start_time: clockOf(now), end_time: clockOf(end), all_day: false,
    is_recurring: false, interval: 1, dtstart: now.clone(), ends: ENDS.never, location: '', notes: '',
    alert_time_frame: default_alert_time_frame ?? undefined, status: default_status ?? undefined,
  }
}

export function readEvent(event: CalendarEvent, isRecurring: boolean, choices: CalendarEventChoices): EventForm {
  const { dtend, dtstart, end_datetime, event_type, frequency, interval, location, notes, occurrences_count, repeat_days, start_datetime, summary } = event
  const all_day = !!event.all_day
  const [start, end] = [moment(start_datetime), end_datetime ? moment(end_datetime) : undefined]
  return {
    summary, event_type, start_date: start, end_date: end ?? (all_day ? start.clone() : undefined), all_day, is_recurring: isRecurring,
    start_time: all_day ? undefined : clockOf(start), end_time: all_day || !end ? undefined : clockOf(end),
    frequency: frequency || undefined, interval: interval || 1,
    repeat_days: repeat_days?.every((id) => id === weekdayOf(start, choices)) ? undefined : repeat_days,
    dtstart: toDay(dtstart) ?? start.clone(), dtend: toDay(dtend),
    occurrences_count: occurrences_count ?? undefined, ends: occurrences_count ? ENDS.after : dtend ? ENDS.on : ENDS.never,
    location: location ?? '', notes: notes ?? '', status: idOf(choices.status_choices, event.status),
    alert_time_frame: idOf(choices.alert_choices, event.alert_time_frame),
  }
}

/** The fields that the form doesn't know, to be sent back unchanged. */
export function restOf(event?: CalendarEvent) {
  const { alert_time_frame: _alert, dtend: _end, occurrences_count: _count, repeat_days: _days, status: _status, ...rest } = event ?? {}
  return rest
}

const day = (date?: Moment) => date?.format(ISO_DATE_FORMAT)
const time = (value?: Date) => value && moment(value).format(TIME_FORMAT)

/** The form as it is sent, without numbers that the member has emptied. */
export function bodyOf(form: EventForm, choices: CalendarEventChoices): CalendarEventBody {
  const { dtend, dtstart, end_date, end_time, ends, event_type, frequency = 0, interval, is_recurring, occurrences_count, repeat_days: _, start_date, start_time, ...rest } = form
  return {
    ...rest, event_type: event_type!, is_recurring, frequency: is_recurring ? frequency : 0, interval: interval || undefined,
    start_date: day(start_date)!, end_date: day(end_date)!,
    ...!form.all_day && { start_time: time(start_time), end_time: time(end_time) },
    dtstart: day(dtstart), ends, ...ends === ENDS.after && { occurrences_count: occurrences_count || undefined }, ...ends === ENDS.on && { dtend: day(dtend) },
    ...is_recurring && frequency === weeklyOf(choices) && { repeat_days: repeatDaysOf(form, choices) }, device_timezone: deviceTimezone(),
  }
}

/** Which events of a series these changes can apply to. */
export function scopesOf(before: CalendarEventBody, after: CalendarEventBody, { update_option_fields_mapping: mapping }: CalendarEventChoices): UpdateOption[] {
  const changed = [...new Set([...Object.keys(before), ...Object.keys(after)])].filter((name) =>
    JSON.stringify(before[name as keyof CalendarEventBody]) !== JSON.stringify(after[name as keyof CalendarEventBody]))
  if (changed.includes('dtend') && changed.every((name) => ['dtend', 'ends'].includes(name))) return [ALL_EVENT as UpdateOption]
  const allows = (fields?: string[] | null) => !changed.some((name) => fields?.includes(name))
  return [
    ...allows(mapping?.current_not_allowed_fields) ? [CURRENT_EVENT as UpdateOption] : [], FOLLOWING_EVENT as UpdateOption,
    ...allows(mapping?.all_not_allowed_fields) ? [ALL_EVENT as UpdateOption] : [],
  ]
}

/** Whether an event ends on the next day, within half a day. It then counts as one day. */
export const endsInSameNight = ({ end_date, end_time, start_date, start_time }: EventForm) => !!start_time && !!end_time
  && moment(start_date).add(1, 'day').isSame(end_date, 'day') && moment(end_time).add(1, 'day').diff(start_time, 'hours', true) < HALF_DAY

/** Whether an event ends before it begins: by its date, or on the same day by its time, which is only a warning. */
export function orderError({ all_day, end_date, end_time, start_date, start_time }: EventForm): 'date' | 'time' | undefined {
  if (!start_date || !end_date) return
  if (end_date.isBefore(start_date, 'day')) return 'date'
  if (!all_day && end_date.isSame(start_date, 'day') && start_time && end_time && (time(end_time) ?? '') < (time(start_time) ?? '')) return 'time'
}
