/*
 * Checks which pairs of values `isAlike` takes for the same, each of them in both directions.
 */
import { expect, test } from 'vitest'
import { isAlike } from './isAlike'

// '2024-13-07' looks like a day but is none, so it equals itself only because texts are compared
// before days. With [1, 1] and [1, 2] the lengths agree and each 1 is found; the look from the
// other side misses the 2.
test.each<[what: string, one: unknown, other: unknown, isSame: boolean]>([
  ['capitals, accents and apostrophes', 'José O’Brien', 'JOSE O\'BRIEN ', true],
  ['another name', 'Ada', 'Adam', false],
  ['an id as a text', 12, '12', true],
  ['a day with and without a time', '1984-05-14', '1984-05-14T00:00:00Z', true],
  ['a day and a moment of it', '2026-12-21', '2026-12-21 14:30:00', true],
  ['the next day', '1984-05-14', '1984-05-15T00:00:00Z', false],
  ['one moment by two clocks', '2026-12-21T14:30:00Z', '2026-12-21T15:30:00+01:00', true],
  ['two moments of a day', '2026-12-21T14:30:00Z', '2026-12-21T15:30:00Z', false],
  ['a number that looks like a day', '2024-13-07', '2024-13-07', true],
  ['numbers written alike', '1', '01', false],
  ['phones', '+12025550164', '(202) 555-0164', true],
  ['phones of two lines', '+12025550164', '(202) 555-0165', false],
  ['another order', [3, 1, 2], ['1', '2', '3'], true],
  ['one more of a list', [1, 1], [1, 2], false],
  ['nothing, in two ways', null, '', true],
  ['nothing and a value', null, 'Mild', false],
  ['a field that one of them lacks', { id: 1, tier: 'Primary' }, { id: '1' }, true],
  ['a field that one of them has emptied', { id: 1, tier: 'Primary' }, { id: 1, tier: null }, false],
  ['fields within fields', { user: { name: 'ADA' } }, { user: { name: 'Ada' }, note: 1 }, true],
])('%s', (_, one, other, isSame) => {
  // Swapped as well, because fields are gone through by the names of the first record only.
  expect([isAlike(one, other), isAlike(other, one)]).toEqual([isSame, isSame])
})
