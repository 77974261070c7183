import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { PlaceHours } from '../placeDetail'

/** 1730 as the half hour after five, also on the day when the clocks change. */
export const timeOf = (time: number) => moment.utc(0).add({ hours: Math.floor(time / 100), minutes: time % 100 })

/** What a list says of today; nothing of a place that is closed. */
export function todaysHours(hours?: PlaceHours | null): string {
  const today = hours?.[moment().day()]
  if (today === true) return translate('Open 24 hours')
  const last = Array.isArray(today) ? today.at(-1) : undefined
  return last ? translate('Open until [[time]]', { time: timeOf(last[1]).format('h:mm a') }) : ''
}
