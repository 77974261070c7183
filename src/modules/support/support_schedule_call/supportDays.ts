import type { Moment } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'
import type { SupportSchedule } from '../supportService'

/** The time zone of the support team's hours. */
const TEAM_ZONE = 'America/New_York'
const MINUTES_OF_A_DAY = 1_440
const COUNT = 7

export interface SupportDay { startDateTime: Moment, endDateTime: Moment }

/** The date of a day in the team's time zone. In the member's zone the date may differ. */
export const teamDate = ({ startDateTime }: SupportDay) => startDateTime.clone().tz(TEAM_ZONE).format(OV_CONSTANTS.ISO_DATE_FORMAT)

/** The next days on which somebody answers, in the member's own time. */
export function supportDays({ intervals }: SupportSchedule, now = moment()): SupportDay[] {
  const days: SupportDay[] = []
  const sunday = now.clone().tz(TEAM_ZONE).startOf('day').day(0)
  const at = (week: number, minutes: number) => sunday.clone().add(week * 7 + Math.floor(minutes / MINUTES_OF_A_DAY), 'days')
    .set({ hour: Math.floor(minutes % MINUTES_OF_A_DAY / 60), minute: minutes % 60 }).local()
  for (let week = 0; intervals.length && days.length < COUNT; week++) {
    for (const { end_time, start_time } of intervals) {
      const day = { startDateTime: at(week, start_time), endDateTime: at(week, end_time) }
      if (day.endDateTime.isAfter(now) && days.length < COUNT) days.push(day)
    }
  }
  return days
}

/** The times of a day that can still be booked: nobody is called within half an hour. */
export function freeTimes({ endDateTime, startDateTime }: SupportDay, taken: string[], now = moment()): Moment[] {
  const { SUPPORT_CALL_DURATION } = OV_CONSTANTS
  const earliest = now.valueOf() + SUPPORT_CALL_DURATION
  const busy = new Set(taken.map((time) => moment.utc(time).valueOf()))
  const times: Moment[] = []
  for (let time = startDateTime.valueOf(); time < endDateTime.valueOf(); time += SUPPORT_CALL_DURATION) {
    if (time >= earliest && !busy.has(time)) times.push(moment(time))
  }
  return times
}
