/*
 * Checks that names match despite case, accents or outer spaces, and that missing details add no
 * lines.
 */
import { expect, test } from 'vitest'
import { namesakes, providerLines } from './namesakes'

test('whoever shares a name, however it is written, is told apart by speciality and address', () => {
  const [cardiologist, other, dentist] = [
    { name: 'Maria López', specialities: [{ id: 1, name: 'CARDIOLOGY' }], practice_locations: [{ practice_location_id: 1, address: { address_line_1: '12 Elm Street', city: 'Birmingham' } }] },
    { name: 'Lena Ortiz', specialities: null }, { name: 'MARIA LOPEZ ', specialities: [{ id: 2, name: 'Dentistry' }] },
  ]
  // The shared name is found first at 0 and last at 2, Lena's at 1 both times, so she drops out.
  expect([...namesakes([cardiologist, other, dentist], ({ name }) => name)]).toEqual([cardiologist, dentist])
  expect([cardiologist, other, dentist].map((one) => providerLines(one as never)))
    .toEqual([['Cardiology', '12 Elm Street, Birmingham'], [], ['Dentistry']])
})
