import moment from '@/core/texts/moment'

const DATE_TIME = 'YYYY-MM-DD hh:mm A'
const FORMATS = { 'HH:mm:ss': 'hh:mm A', 'YYYY-MM-DD HH:mm:ss': DATE_TIME, 'YYYY-MM-DD[T]HH:mm:ss': DATE_TIME }

/** Times in the answers of questionnaires, as members write them; any other answer stays. */
export function updateDateTimeAnswersFormat(answer: string): string {
  for (const [read, written] of Object.entries(FORMATS)) {
    // The member's own clocks may leave out an hour that the answer has.
    const time = moment.utc(answer, read, true)
    if (time.isValid()) return time.format(written)
  }
  return answer
}
