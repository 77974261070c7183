import moment from 'moment'
import { expect, test } from 'vitest'
import { statusOf } from './planStatus'

const day = (fromToday: number) => moment().add(fromToday, 'days').format('YYYY-MM-DD')

test.each([
  ['a tier makes it current', { plan_tier_raw: 0, archived: true }, 'CURRENT'],
  ['even an empty one', { plan_tier_raw: null }, 'CURRENT'],
  ['an archived plan that has ended', { archived: true, end_date: day(-9) }, 'ARCHIVED'],
  ['ended yesterday', { end_date: day(-1) }, 'EXPIRED'],
  ['on its last day', { end_date: day(0) }, 'OTHER'],
  ['without an end', { end_date: null }, 'OTHER'],
])('%s', (_, plan, status) => {
  expect(statusOf(plan)).toBe(status)
})
