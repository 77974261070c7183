/*
 * Turns a week of opening hours into text. Index 0 is Sunday; a day is `true` for round the clock,
 * `false` for closed, or a list of pairs of opening and closing time such as [800, 1730].
 */
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { timeOf } from '../explore/todaysHours'
import type { PlaceHours } from '../placeDetail'

const shown = (time: number) => timeOf(time).format('LT')
const ALWAYS = 'Always Open'

export interface ScheduleRow { days: string, times: string }

/** Opening hours from Monday on. Equal days in a row share an entry, closed days are left out. */
export function scheduleOf(hours?: PlaceHours | null): ScheduleRow[] {
  if (!hours?.length || hours.every((day) => day === true)) return []
  const rows: { from: number, to: number, key: string }[] = []
  for (const day of [1, 2, 3, 4, 5, 6, 0]) {
    // A missing day counts as closed, and a closed day still breaks a run: Monday and Wednesday
    // with equal hours stay two rows if Tuesday is closed.
    const key = JSON.stringify(hours[day] ?? false)
    const last = rows.at(-1)
    if (last?.key === key) last.to = day
    else rows.push({ from: day, to: day, key })
  }
  const nameOf = (day: number) => moment.weekdays()[day]
  return rows.flatMap(({ from, to }) => {
    const day = hours[from]
    const times = Array.isArray(day) ? day.map((pair) => pair.map(shown).join(' - ')).join(', ') : day ? translate(ALWAYS) : ''
    return times ? { days: from === to ? nameOf(from)! : `${nameOf(from)} - ${nameOf(to)}`, times } : []
  })
}

export function todayAt(hours?: PlaceHours | null): string | undefined {
  const today = hours?.[moment().day()]
  if (today === true) return translate(ALWAYS)
  if (today === false) return translate('Closed Today')
  // Takes the last pair: [[800, 1200], [1300, 1730]] gives 5:30 PM even in the morning. An empty
  // list or a missing day gives `undefined`.
  const last = today?.at(-1)
  return last && translate('Open until [[ time ]] today', { time: shown(last[1]) })
}
