import { searchable } from '../texts/contains'
import { toDay } from '../texts/days'

type Fields = Record<string, unknown>
const isFields = (value: unknown): value is Fields => !!value && Object.getPrototypeOf(value) === Object.prototype
const isNothing = (value: unknown) => value === undefined || value === null || value === ''

const DATE = /^\d{4}-\d\d-\d\d([T ]\d\d:\d\d|$)/
const HAS_TIME = /[T ](?!00:00(:00(\.0+)?)?(Z|\+00:?00)?$)/
const phoneIn = (text: string) => /^[+\d\s().-]+$/.test(text) ? /^1?(\d{10})$/.exec(text.replace(/\D/g, ''))?.[1] : undefined

function isSameText(one: string, other: string): boolean {
  if (searchable(one).trim() === searchable(other).trim()) return true
  if (DATE.test(one) && DATE.test(other)) {
    return !!toDay(one)?.isSame(toDay(other), HAS_TIME.test(one) && HAS_TIME.test(other) ? undefined : 'day')
  }
  return !!phoneIn(one) && phoneIn(one) === phoneIn(other)
}

/**
 * Whether two records say the same. Ignores capitals, ids as numbers or texts, days with or without
 * a time, phones with or without +1, the order of lists, and fields that only one record has.
 */
export function isAlike(one: unknown, other: unknown): boolean {
  if (isNothing(one) || isNothing(other)) return isNothing(one) && isNothing(other)
  if (Array.isArray(one) && Array.isArray(other)) {
    const isIn = (items: unknown[], all: unknown[]) => items.every((item) => all.some((another) => isAlike(item, another)))
    return one.length === other.length && isIn(one, other) && isIn(other, one)
  }
  if (isFields(one) && isFields(other)) {
    return Object.keys(one).every((name) => one[name] === undefined || other[name] === undefined || isAlike(one[name], other[name]))
  }
  return isSameText(String(one), String(other))
}
