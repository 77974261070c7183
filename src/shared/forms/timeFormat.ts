import moment from '@/core/texts/moment'

const TIME = /^(0?\d|1[0-2]):([0-5]\d) ?(am|pm)$/i

/** Today at a time written on the 12-hour clock, such as "3:05 PM". */
export function readTime(text: string): Date | undefined {
  const [, hour, minute, half] = TIME.exec(text.trim()) ?? []
  if (!half) return undefined
  const hours = (Number(hour) % 12) + (half.toLowerCase() === 'pm' ? 12 : 0)
  return moment().startOf('day').set({ hours, minutes: Number(minute) }).toDate()
}

export const showTime = (time?: Date | null): string => (time ? moment(time).locale('en').format('hh:mm A') : '')
