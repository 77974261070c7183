import { expect, test } from 'vitest'
import { facilityLocations, operationHours } from './profileRecords'

const open = (days: string[], from = '08:00', to = '17:00') =>
  Object.fromEntries(days.flatMap((day) => [[`${day}_opening_time`, from], [`${day}_closing_time`, to]]))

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

test('places that the search knows stand alone, copies are left out, urgent care has one place', () => {
  const ids = (name: string, ...practice_locations: object[]) => facilityLocations({
    name, practice_locations: practice_locations.map((place, index) => ({ practice_location_id: index, ...place })),
  }).map(({ practice_location_id }) => practice_location_id)
  expect(ids('Elm Street Clinic', {}, { is_duplicate: true }, {})).toEqual([0, 2])
  expect(ids('Elm Street Clinic', {}, { is_alias_present: true, is_duplicate: true })).toEqual([1])
  expect(ids('Bayside Urgent Care', {}, {})).toEqual([0])
})
