import moment from '@/core/texts/moment'

const TIME = /^(0?\d|1[0-2]):([0-5]\d) ?(am|pm)$/i

/** A time of day, on a date without a clock change. */
export const timeAt = (hours: number, minutes: number) => new Date(2020, 6, 15, hours, minutes)

/** Reads a time such as "3:05 PM". */
export function readTime(text: string): Date | undefined {
  const [, hour, minute, half] = TIME.exec(text.trim()) ?? []
  return half ? timeAt((Number(hour) % 12) + (half.toLowerCase() === 'pm' ? 12 : 0), Number(minute)) : undefined
}

export const showTime = (time?: Date | null): string => (time ? moment(time).locale('en').format('hh:mm A') : '')
