/*
 * Checks what `decodeParams` makes of odd text from the address, also when its result is merged.
 */
import { expect, test } from 'vitest'
import { mergeDeep } from '../records/mergeDeep'
import { decodeParams } from './backParams'

test.each([undefined, '', 'null', '5', '[1]', '{', '%'])('what can\'t be a way back, such as "%s", counts as none', (text) => {
  expect(decodeParams(text)).toEqual({})
})

test('a record out of the address can\'t give others properties that they lack', () => {
  // `JSON.parse` makes `__proto__` an ordinary own key, and a merge that assigned it would change
  // the prototype of its target.
  const record = decodeParams('{"params":{"__proto__":{"isOwn":true}},"__proto__":{"isOwn":true},"back":"labs"}')
  const merged = mergeDeep({ params: { id: 1 } }, record)
  expect(merged).toEqual({ params: { id: 1 }, back: 'labs' })
  expect('isOwn' in merged || 'isOwn' in (merged.params as object)).toBe(false)
})
