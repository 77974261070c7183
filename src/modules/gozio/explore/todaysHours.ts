import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { PlaceHours } from '../placeDetail'

/** 1730 becomes 5:30 PM. Calculated in UTC, which has no daylight saving time to shift it. */
export const timeOf = (time: number) => moment.utc(0).add({ hours: Math.floor(time / 100), minutes: time % 100 })

/** Today's hours for a list; empty if the place is closed. */
export function todaysHours(hours?: PlaceHours | null): string {
  const today = hours?.[moment().day()]
  if (today === true) return translate('Open 24 hours')
  const last = Array.isArray(today) ? today.at(-1) : undefined
  return last ? translate('Open until [[time]]', { time: timeOf(last[1]).format('h:mm a') }) : ''
}
