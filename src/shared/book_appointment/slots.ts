import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { getESTOrEDT } from '../commonUtils/dates/getESTOrEDT'
import type { AppointmentSlot, FreeTime } from '../records/appointmentSlot'

const { ISO_DATE_FORMAT, ISO_DATETIME_FORMAT, MEMBER_DEFAULT_TIMEZONE } = OV_CONSTANTS

/** Writes "am" and "pm" like the clinics: "9:00 a.m.". */
export const dotted = (time: string) => time.replace('am', 'a.m.').replace('pm', 'p.m.')
/** "9 a.m." or "2:30 p.m.". */
const clockTime = (time: moment.Moment) => dotted(time.format(time.minutes() ? 'h:mm a' : 'h a'))

/** "Thursday Feb 25, 2021 @ 9:00 a.m. EST" */
export const fullTime = ({ slot }: Pick<FreeTime, 'slot'>) =>
  `${slot.format(translate('dddd MMM DD, YYYY'))} @ ${dotted(slot.format('h:mm a'))} ${getESTOrEDT(slot)}`

/** A time at which several providers are free is listed once. */
export const readSlots = (slots: AppointmentSlot[]): FreeTime[] => slots.map((one) => {
  // Some platforms add a time to the date.
  const date = (one.appointment_date ?? one.date)?.slice(0, ISO_DATE_FORMAT.length)
  const time = one.appointment_time ?? one.time
  const start = moment.utc(`${date}T${time}`)
  const slot = start.clone().tz(MEMBER_DEFAULT_TIMEZONE)
  return { ...one, date, time, UTCSlot: start.format(ISO_DATETIME_FORMAT), slot, display_time: clockTime(slot) }
}).filter(({ UTCSlot }, at, all) => all.findIndex((one) => one.UTCSlot === UTCSlot) === at)

export const dayOf = ({ slot }: Pick<FreeTime, 'slot'>) => slot.format(ISO_DATE_FORMAT)

/** For analytics: the first times of the first day, and all times of the first three days by the platform's dates. */
export function offerOf(initial_slot_date: string, times: FreeTime[]) {
  const first_three_days_slots: Record<string, string[]> = {}
  for (const one of times) {
    const date = one.date!
    if (date in first_three_days_slots || Object.keys(first_three_days_slots).length < 3) (first_three_days_slots[date] ??= []).push(one.display_time)
  }
  const ofFirstDay = times.filter((one) => dayOf(one) === dayOf(times[0]!))
  return { initial_slot_date, initial_slot_times: ofFirstDay.slice(0, 3).map((one) => one.display_time), first_three_days_slots }
}

/** Days without a free time, from `from` to the last day that has one. */
export function closedDays(from: string, times: FreeTime[]): string[] {
  const open = new Set(times.map(dayOf))
  const last = [...open].sort().at(-1)
  const closed: string[] = []
  for (const day = moment(from); last && day.format(ISO_DATE_FORMAT) < last; day.add(1, 'day')) {
    const text = day.format(ISO_DATE_FORMAT)
    if (!open.has(text)) closed.push(text)
  }
  return closed
}
