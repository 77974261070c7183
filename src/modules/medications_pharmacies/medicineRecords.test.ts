import { expect, test } from 'vitest'
import { kindsOf } from './medicineRecords'

test.each([
  ['coupon', ['coupon']], [['cash', 'barter'], ['cash']], ['barter', []], [null, []],
])('a price of the kind %j is shown as %j', (types, kinds) => {
  expect(kindsOf({ types: types as never })).toEqual(kinds)
})
