import moment from '@/core/texts/moment'

const DATE_TIME = 'YYYY-MM-DD hh:mm A'
const FORMATS = { 'HH:mm:ss': 'hh:mm A', 'YYYY-MM-DD HH:mm:ss': DATE_TIME, 'YYYY-MM-DD[T]HH:mm:ss': DATE_TIME }

/** Times in questionnaire answers on the 12-hour clock; any other answer stays. */
export function updateDateTimeAnswersFormat(answer: string): string {
  for (const [read, written] of Object.entries(FORMATS)) {
    // In UTC, because the member's time zone may skip an hour at a clock change.
    const time = moment.utc(answer, read, true)
    if (time.isValid()) return time.format(written)
  }
  return answer
}
