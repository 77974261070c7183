import moment from '@/core/texts/moment'

const MARKS = /[\\;,]/g
const LINE = 74
const utc = (time: Date) => moment.utc(time).format('YYYYMMDD[T]HHmmss[Z]')

/** Wraps long lines with a line break and a space. Characters of several bytes stay whole. */
function folded(line: string) {
  const encoder = new TextEncoder()
  let length = 0
  return Array.from(line, (letter) => {
    const size = encoder.encode(letter).length
    length += size
    if (length <= LINE) return letter
    length = size + 1
    return `\r\n ${letter}`
  }).join('')
}

/** An .ics file with one event. */
export const calendarFile = ({ end, start, title }: { title: string, start: Date, end: Date }) => [
  'BEGIN:VCALENDAR', 'VERSION:2.0', 'PRODID:-//Orvia//Appointments//EN', 'BEGIN:VEVENT',
  `UID:${crypto.randomUUID()}@${Date.now()}`, `DTSTAMP:${utc(new Date())}`, `DTSTART:${utc(start)}`, `DTEND:${utc(end)}`,
  `SUMMARY:${title.replace(MARKS, '\\$&').replace(/\s+/g, ' ')}`, 'END:VEVENT', 'END:VCALENDAR', '',
].map(folded).join('\r\n')
