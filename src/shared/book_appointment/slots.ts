import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'
import type { AppointmentSlot, FreeTime } from '@/modules/my_doctors/appointments/appointmentSlot'

const { ISO_DATE_FORMAT, ISO_DATETIME_FORMAT, MEMBER_DEFAULT_TIMEZONE } = OV_CONSTANTS

/** "9 a.m." or "2:30 p.m.". */
export const clockTime = (time: moment.Moment) =>
  time.format(time.minutes() ? 'h:mm a' : 'h a').replace('am', 'a.m.').replace('pm', 'p.m.')

export const readSlots = (slots: AppointmentSlot[]): FreeTime[] => slots.map((one) => {
  const date = one.appointment_date ?? one.date
  const time = one.appointment_time ?? one.time
  const start = moment.utc(`${date}T${time}`)
  const slot = start.clone().tz(MEMBER_DEFAULT_TIMEZONE)
  return { ...one, date, time, UTCSlot: start.format(ISO_DATETIME_FORMAT), slot, display_time: clockTime(slot) }
})

export const dayOf = ({ slot }: Pick<FreeTime, 'slot'>) => slot.format(ISO_DATE_FORMAT)

/** The days without a free time, from the one that was asked for to the last that has one. */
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
