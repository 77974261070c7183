/*
 * Checks three helpers that turn facility records into what a profile shows: rows of opening
 * hours, the list of places and the kind of care. They take plain records and need no services, so
 * each case is just an input and its expected result.
 */
import { expect, test } from 'vitest'
import { careOf, facilityLocations, operationHours } from './profileRecords'

/**
 * 'monday' becomes `monday_opening_time` '08:00' and `monday_closing_time` '17:00'.
 */
const open = (days: string[], from = '08:00', to = '17:00') =>
  Object.fromEntries(days.flatMap((day) => [[`${day}_opening_time`, from], [`${day}_closing_time`, to]]))

// Days share a row only if they follow each other and have the same hours. A gap or other hours
// start a new row, and a day without a closing time gets none.
test.each([
  ['a working week', open(['monday', 'tuesday', 'wednesday', 'thursday', 'friday']), ['Monday to Friday 8:00 a.m. - 5:00 p.m.']],
  ['a closed day in between', open(['monday', 'wednesday', 'thursday']), [
    'Monday 8:00 a.m. - 5:00 p.m.', 'Wednesday to Thursday 8:00 a.m. - 5:00 p.m.',
  ]],
  ['a longer Saturday', { ...open(['friday']), ...open(['saturday'], '09:30', '20:00') }, [
    'Friday 8:00 a.m. - 5:00 p.m.', 'Saturday 9:30 a.m. - 8:00 p.m.',
  ]],
  ['a day that never closes', { monday_opening_time: '08:00', monday_closing_time: null }, []],
])('opening hours: %s', (_, times, rows) => {
  expect(operationHours(times).map(({ day, time }) => `${day} ${time}`)).toEqual(rows)
})

// The numbers are positions in the list. In the second row place 1 is kept although it is marked
// as a copy, so the alias mark outweighs the copy mark and also shuts out place 0.
test.each([
  ['copies are left out', false, [{}, { is_duplicate: true }, {}], [0, 2]],
  ['what the search knows stands alone', false, [{}, { is_alias_present: true, is_duplicate: true }], [1]],
  ['urgent care has one place', true, [{}, {}], [0]],
])('places of a facility: %s', (_, isOnePlace, places, ids) => {
  const practice_locations = places.map((place, index) => ({ practice_location_id: index, ...place }))
  expect(facilityLocations({ name: 'Elm Street Clinic', practice_locations }, isOnePlace).map(({ practice_location_id }) => practice_location_id)).toEqual(ids)
})

test('a kind of care counts where the client offers it, and where the name says it', () => {
  // The speciality is the same in all three cases. It counts only while the client has urgent care
  // enabled, whereas the name counts even with it disabled.
  const at = (name: string, urgent = true) => careOf({ name, specialities: [{ id: 2, name: 'Urgent Care' }] }, { urgent_care: { enabled: urgent } as never })
  expect([at('Bayside'), at('Bayside', false), at('Bayside Urgent Care', false)].map(({ isUrgentCare }) => isUrgentCare)).toEqual([true, false, true])
})
