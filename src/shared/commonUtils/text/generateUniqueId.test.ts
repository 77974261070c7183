/*
 * A limit of 3 with "Yes" gives 3 × 3 × 10 = 90 ids at first, so 2000 force the last number to
 * grow.
 */
import { expect, test } from 'vitest'
import { generateUniqueId } from './generateUniqueId'

test('never hands out an id twice, however short the label', () => {
  const ids = Array.from({ length: 2000 }, () => generateUniqueId(3, 'Yes'))
  expect(new Set(ids).size).toBe(ids.length)
  expect(generateUniqueId(12, 'I a g r e e ')).toMatch(/^\d+-[\w-]+-\d+$/)
})
