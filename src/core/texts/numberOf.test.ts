import { expect, test } from 'vitest'
import { numberOf } from './numberOf'

test.each([
  [12.5, 12.5], ['12.5', 12.5], ['1,240.50', 1240.5], ['$640.00', 640], ['12,345,678', 12345678], ['28,4', 28.4], ['0,125', 0.125],
  ['-3', -3], ['($12.40)', -12.4], ['0', 0], ['', undefined], [null, undefined], [NaN, undefined], ['5 mg', undefined], ['120/80', undefined],
])('%s is %s', (value, number) => { expect(numberOf(value)).toBe(number) })
