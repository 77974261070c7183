import { expect, test } from 'vitest'
import { OV_CONSTANTS } from './index'

const { diseaseName: { pattern } } = OV_CONSTANTS.regexPatterns

test.each([
  ['High blood pressure', true], [' Non - Hodgkin ', true], ['a-b-c', true],
  ['', false], ['-a', false], ['a -', false], ['a--b', false], ['Type 2', false],
  // A pattern that tries every way to split the blanks would not come back from this one.
  ['a '.repeat(5_000) + '-', false],
])('the name of a condition: %.20s', (text, isValid) => {
  expect(new RegExp(pattern).test(text)).toBe(isValid)
})
