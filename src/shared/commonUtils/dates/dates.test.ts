/*
 * Checks the date helpers against fixed inputs. The table calls them while the file is being read,
 * so its results exist before the first test starts. The tests after it cover appointment times on
 * both sides of a clock change and ages on the eve of a birthday.
 */
import { expect, test, vi } from 'vitest'
import * as dates from '.'

test.each([
  [dates.convertTimeToNonMilitaryFormat('12:00'), '12:00 p.m.'],
  [dates.convertTimeToNonMilitaryFormat('24:00'), '12:00 a.m.'],
  [dates.convertTimeToNonMilitaryFormat('00:30'), '0:30 a.m.'],
  [dates.convertTimeToNonMilitaryFormat('13:05:00'), '1:05 p.m.'],
  [dates.convertTimeToNonMilitaryFormat('9'), '9:00 a.m.'],
  [dates.updateDateTimeAnswersFormat('18:30:00'), '06:30 PM'],
  [dates.updateDateTimeAnswersFormat('2025-01-02 18:30:00'), '2025-01-02 06:30 PM'],
  [dates.updateDateTimeAnswersFormat('2027-01-05T14:05:00'), '2027-01-05 02:05 PM'],
  [dates.updateDateTimeAnswersFormat('18:30'), '18:30'],
  [dates.toUTC('2025-01-14T23:30:00-05:00'), '2025-01-15'],
  [dates.toUTC(null), undefined],
  [dates.getESTOrEDT('2025-07-01'), 'EDT'],
  [dates.getESTOrEDT('2025-01-01'), 'EST'],
  // The clock change in March makes no difference.
  [dates.concatDateTimeWithOffset('2025-03-01', '2025-04-01T10:00').toISOString(), new Date(Date.parse('2025-04-01T10:00') - 31 * 86_400_000).toISOString()],
])('%s', (result, expected) => { expect(result).toBe(expected) })

// On 8 March the zone is five hours behind UTC, so 19:00 becomes 2 p.m. On 10 March it is four
// hours behind, so 03:30 becomes 11:30 p.m. of the day before.
test('appointments are told in the zone of the clinics, on both sides of a clock change', () => {
  expect(dates.getFormattedSlotAndAppointmentDate('2025-03-08T19:00:00Z'))
    .toEqual({ appointmentDate: 'Saturday Mar 08, 2025', slotTime: '2 p.m.' })
  expect(dates.getFormattedSlotAndAppointmentDate('2025-03-10T03:30:00Z'))
    .toEqual({ appointmentDate: 'Sunday Mar 09, 2025', slotTime: '11:30 p.m.' })
})

test('a birthday that comes with a time is no day earlier', () => {
  vi.stubEnv('TZ', 'America/New_York')
  // Only Date is faked; real timers keep running.
  vi.useFakeTimers({ now: new Date('2026-05-13T12:00:00-04:00'), toFake: ['Date'] })
  // On 13 May 2026 a birthday on the 14th is still a day away, which gives 17, while one on the
  // 13th has come, which gives 18.
  expect(['2008-05-14T00:00:00Z', '2008-05-13T00:00:00Z'].map(dates.getAgeFromDob)).toEqual([17, 18])
  vi.useRealTimers()
  vi.unstubAllEnvs()
})
