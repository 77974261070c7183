/*
 * Checks the text helpers through their shared index: a table pairs results with expected values,
 * and a second test compares a converted body by structure. The calls in the table run while the
 * file loads, so a helper that throws stops the file rather than one case.
 */
import { expect, test } from 'vitest'
import * as text from '.'

// "+12133734253" gives null where the country code is kept, but "213-373-4253" where
// `updatePhoneNumberFormat` removes it first. "213-3734253" stays as it is because it already has
// a dash.
test.each([
  [text.formatPhoneNumber('213.373.4253'), '(213) 373-4253'],
  [text.formatPhoneNumber('213.373.4253', false), '213-373-4253'],
  [text.formatPhoneNumber('+12133734253'), null],
  [text.formatPhoneNumberWithDashes('213-373-4253'), '213-373-4253'],
  [text.updatePhoneNumberFormat('+12133734253'), '213-373-4253'],
  [text.updatePhoneNumberFormat('213 373 4253'), '213-373-4253'],
  [text.updatePhoneNumberFormat('12133734253 x12'), '213-373-4253 x12'],
  [text.updatePhoneNumberFormat('+442079460018'), '+442079460018'],
  [text.updatePhoneNumberFormat(2133734253 as never), '213-373-4253'],
  [text.nationalPhone('+12133734253'), '2133734253'],
  [text.nationalPhone('+1 (213) 373-4253'), '2133734253'],
  [text.nationalPhone('12133734253'), '2133734253'],
  [text.nationalPhone('+442079460018'), '+442079460018'],
  [text.nationalPhone('2133734253'), '2133734253'],
  [text.nationalPhone(undefined), undefined],
  [text.updatePhoneNumberFormat('213-3734253'), '213-3734253'],
  [text.formatAddress({ address_line_1: '214 ALDER street', city: 'new york', state: 'ny', zipcode: '10001' }),
    '214 Alder Street New York NY 10001'],
  [text.convertCase('sentenceCase', '¿Para Quién es?'), '¿Para quién es?'],
  [text.getBMI(70, 154).toFixed(1), '22.1'],
  [text.toFarenheit(37), 98.6],
  [text.toCelsius(98.6), 37],
  [text.roundOffDistance(0.4), 1],
  [text.roundOffDistance(2.5), 3],
  [text.getFilterCount({ a: [], b: '', c: false, d: [1, 2], e: 'x' }), 2],
  [text.isNumeric('12'), true],
  [text.isNumeric('12px'), false],
  [text.isNumeric(''), false],
  [text.validateZipcode('12345-6789'), true],
  [text.validateZipcode('123456789'), false],
  [text.patternCheckURL('see https://a.org now'), false],
  [text.patternCheckURL('https://portal.healthcare/login'), false],
])('%s', (result, expected) => { expect(result).toBe(expected) })

test('bodies in snake case', () => {
  // A run of capitals ends before the one that starts the next word, so `NPINumber` splits into
  // "NPI" and "Number". Digits form a word of their own, and the undefined date must arrive as
  // null.
  expect(text.toSnakeCase({ memberId: 1, refillDate: undefined, pharmacyInfo: [{ NPINumber: 'x', line1: null }] }))
    .toEqual({ member_id: 1, refill_date: null, pharmacy_info: [{ npi_number: 'x', line_1: null }] })
})
