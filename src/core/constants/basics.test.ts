/*
 * Checks the patterns for condition names and cities against examples, and the distance lists of
 * the two languages against each other.
 */
import { expect, test } from 'vitest'
import { OV_CONSTANTS } from './index'

const { city, diseaseName } = OV_CONSTANTS.regexPatterns

test.each([
  ['High blood pressure', true], [' Non - Hodgkin ', true], ['a-b-c', true],
  ['', false], ['-a', false], ['a -', false], ['a--b', false], ['Type 2', false],
  // A pattern with catastrophic backtracking would hang here.
  ['a '.repeat(5_000) + '-', false],
])('the name of a condition: %.20s', (text, isValid) => {
  // `new RegExp` takes a pattern's source text as well as a pattern, so `test` works with either.
  expect(new RegExp(diseaseName).test(text)).toBe(isValid)
})

test.each([
  ['St. Louis', true], ['Winston-Salem', true], ['Coeur d’Alene', true], ['O\'Fallon', true], ['Cañon City', true],
  ['New York 10001', false], ['Boston, MA', false],
])('%s is a city: %s', (text, isValid) => {
  expect(city.test(text)).toBe(isValid)
})

test('every distance can be chosen in both languages', () => {
  // Only the ids are compared, in their order, so other fields may differ by language.
  const [english, spanish] = [OV_CONSTANTS.en, OV_CONSTANTS.es].map(({ RADIUS_CHOICES }) => RADIUS_CHOICES.map(({ id }) => id))
  expect(spanish, 'RADIUS_CHOICES in Spanish').toEqual(english)
})
