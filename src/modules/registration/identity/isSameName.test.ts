/*
 * Checks which spellings of a name count as the same person.
 */
import { expect, test } from 'vitest'
import { isSameName } from './isSameName'

const known = { firstName: 'José Luis', lastName: 'Núñez-Ortiz' }
// "Luis" fails because the first words differ, and "Núñez" because last names must match in full:
// "nunez" is not "nunezortiz".
test.each([
  ['jose', 'NUNEZ ORTIZ', true],
  [' José  Luis ', 'Nuñez-Ortiz', true],
  ['José-Luis', 'Núñez Ortiz', true],
  ['Luis', 'Núñez-Ortiz', false],
  ['José', 'Núñez', false],
  ['Napoleon', 'Bonaparte', false],
  ['', '', false],
])('"%s" "%s" is the person known to the service: %s', (firstName, lastName, isSame) => {
  expect(isSameName(known, { firstName, lastName })).toBe(isSame)
})

// Two empty names are equal, so emptiness has to be refused separately.
test('a service that knows no name proves nobody', () => {
  expect(isSameName({}, { firstName: '', lastName: '' })).toBe(false)
})
