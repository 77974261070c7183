/*
 * Checks which texts can be read from a failed call, by wrapping sample bodies in an `ApiError`
 * and passing them to `refusalsOf` and `refusalOf`.
 */
import { expect, test } from 'vitest'
import { ApiError } from './client'
import { refusalOf, refusalsOf } from './refusals'

const refused = (data: unknown, status = 400) =>
  new ApiError(status, { status, data, config: { url: '', method: 'POST', params: {} } })

// The outermost name decides the field, so the nested `waist` text ends up under `tests`. Of
// several texts for one field the first wins.
test.each([
  [{ email: ['Taken.', 'Really.'], phone: 'Too short.' }, { email: 'Taken.', phone: 'Too short.' }],
  [{ data: { email: ['Taken.'], non_field_errors: ['Try later.'] } }, { 'email': 'Taken.', '': 'Try later.' }],
  [{ data: ['Gone.'] }, { '': 'Gone.' }],
  [{ data: 'Gone.' }, { '': 'Gone.' }],
  [{ data: { tests: [{ waist: ['Too small.'] }] } }, { tests: 'Too small.' }],
  ['<html><title>400 Bad Request</title></html>', {}],
  [undefined, {}],
])('of the body %j', (body, texts) => expect(refusalsOf(refused(body))).toEqual(texts))

test('only a refusal has such texts', () => {
  expect([refusalsOf(refused({ detail: 'Down' }, 500)), refusalsOf(new TypeError())]).toEqual([{}, {}])
  expect(refusalOf(refused({ data: { api_error: ['Taken.'] } }, 409))).toBe('Taken.')
})

// At 503 a bare string or a `detail` is dropped, while a text under `data` still counts.
test.each([
  [{ detail: 'A server error occurred.' }, undefined], ['upstream connect error', undefined], [{ data: 'No time is free.' }, 'No time is free.'],
])('a fault of the server with the body %j says %s', (body, text) => expect(refusalOf(refused(body, 503))).toBe(text))
