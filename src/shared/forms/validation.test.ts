import moment from '@/core/texts/moment'
import { expect, test, vi } from 'vitest'
import { dateErrors, dobErrors, readDate } from '../date_picker/dateOptions'
import { numberOnly } from './numberOnly'
import { loadPhoneNumbers, readPhoneNumber } from './phoneNumber'
import { textErrors } from './textErrors'
import { readTime, showTime } from './timeFormat'

test.each([
  ['12', {}, []],
  ['-12', {}, ['numberInvalid']],
  ['1.5', {}, ['numberInvalid', 'integer']],
  ['1.5', { decimalAllowed: false }, ['integer']],
  ['-12', { decimalAllowed: false }, []],
  ['1.5', { decimalAllowed: true }, []],
  ['abc', {}, ['numberInvalid', 'isNotNumber']],
  ['17', { min: '18' }, ['isMin']],
  ['17', { min: '', max: 16 }, ['isMax']],
  ['17', { min: 0, max: null! }, []],
])('a number field says of "%s" with %o: %o', (text, rules, errors) => {
  expect(numberOnly(text, rules)).toEqual(errors)
})

test.each([
  ['', { required: true, minLength: 3 }, ['required']],
  ['ab', { minLength: 3, maxLength: 5 }, ['minlength']],
  ['maria@', { type: 'email' }, ['email']],
  ['maria@gmail', { type: 'email' }, ['email']],
  ['97201-12', { regexPattern: /^\d{5}(-\d{4})?$/ }, ['pattern']],
  ['x97201x', { regexPattern: '\\d{5}' }, ['pattern']],
  ['Secret1', { compareWith: 'secret1' }, ['compareTo']],
  ['', { compareWith: 'Secret1' }, ['compareTo']],
  ['213-37', { mask: '999-999-9999' }, ['mask']],
  ['3.0', { integer: true }, []],
  [3.5, { type: 'number', integer: true, max: 3 }, ['max', 'validInteger']],
])('a text field says of "%s" with %o: %o', (value, rules, errors) => {
  expect(textErrors(value, rules)).toEqual(errors)
})

test('a phone number goes to the model with its country code and is shown as it is written', async () => {
  await loadPhoneNumbers()
  expect(readPhoneNumber('213.373.4253')).toEqual({ valid: true, value: '+12133734253', text: '(213) 373-4253' })
  // What the field has written itself reads as the same number.
  for (const number of ['+442079460958', '+525512345678', '+12133734253']) {
    expect(readPhoneNumber(readPhoneNumber(number).text)).toMatchObject({ valid: true, value: number })
  }
  expect(readPhoneNumber('213')).toEqual({ valid: false, value: '213', text: '213' })
})

test('a new area code counts, and none that can\'t be one', async () => {
  await loadPhoneNumbers()
  expect(readPhoneNumber('436 234-5678')).toEqual({ valid: true, value: '+14362345678', text: '(436) 234-5678' })
  const valid = ['457', '621', '861', '555', '911', '999', '191'].filter((code) => readPhoneNumber(`${code}2345678`).valid)
  expect(valid).toEqual(['457', '621', '861'])
  expect(['436234567', '43623456789', '4361345678'].filter((number) => readPhoneNumber(number).valid)).toEqual([])
})

test.each([
  ['12:30 am', '12:30 AM', 0], ['12:30 pm', '12:30 PM', 12], ['3:05PM', '03:05 PM', 15],
  ['13:00 pm', '', undefined], ['3:5 pm', '', undefined], ['3:05 xm', '', undefined], ['3:05', '', undefined],
])('reads the time "%s"', (text, shown, hour) => {
  expect(readTime(text)?.getHours()).toBe(hour)
  expect(showTime(readTime(text))).toBe(shown)
})

test('a time is read as it was typed, also on the day that lacks it', () => {
  vi.stubEnv('TZ', 'America/New_York')
  vi.useFakeTimers({ now: new Date('2027-03-14T12:00:00Z'), toFake: ['Date'] })
  expect(new Date(2027, 2, 14, 2, 30).getHours()).toBe(3)
  expect(readTime('02:30 AM')?.getHours()).toBe(2)
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test('the first and the last day of a range belong to it', () => {
  const range = { minDate: '2024-05-10T15:00', maxDate: moment('2024-06-10T08:00') }
  const dates = ['2024-05-09', '2024-05-10', '2024-06-10T23:00', '2024-06-11', 'soon']
  const said = dates.map((date) => dateErrors(moment(date, moment.ISO_8601), range))
  expect(said).toEqual([['min'], [], [], ['max'], ['date']])
  expect(dateErrors('2024-03-31', { minDate: '2024-03-15', minMode: 'month' })).toEqual([])
})

test('a date of birth is a day that has been, long enough ago to register', () => {
  expect(dobErrors(moment().subtract(40, 'years'))).toEqual([])
  expect(dobErrors(moment().subtract(12, 'years'))).toEqual(['age'])
  expect(dobErrors('2100-01-01')).toEqual(['dob', 'age'])
  expect(readDate('02/30/2020', 'MM/DD/YYYY')).toBeUndefined()
})
