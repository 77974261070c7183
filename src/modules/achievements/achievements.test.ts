import { expect, test } from 'vitest'
import { stepOf } from '../health_journey/rewards/RewardHistoryDetailCtrl'
import { levelProgress } from './achievement_detail/levelProgress'

const level = (points: number) => ({ level_name: 'Level 3', rank_name: 'Guide', points })

test.each([
  ['between two levels', level(1_000), level(2_500), { heading: 'Reach Level 3 Guide with 2,500 points!', value: 250, maximum: 1_500 }],
  ['before the first', {}, level(2_500), { heading: 'Reach Level 3 Guide with 2,500 points!', value: 1_250, maximum: 2_500 }],
  ['at the top', level(1_000), {}, { heading: '1,250 points / 1,000 points', value: 1_250, maximum: 1_000 }],
  ['without any level', {}, {}, undefined],
])('%s', (_, current_level, next_level, progress) => {
  expect(levelProgress({ current_level, next_level, total_earned_points: 1_250 })).toEqual(progress)
})

test('members who may not see points read none', () => {
  const headings = [level(2_500), {}].map((next_level) =>
    levelProgress({ current_level: level(1_000), next_level, total_earned_points: 1_250 }, false)?.heading)
  expect(headings).toEqual(['Reach Level 3 Guide', undefined])
})

test.each([
  ['UPS', '1Z 999&x', '<a href="https://www.ups.com/track?tracknum=1Z%20999%26x">tracking #1Z 999&amp;x</a>'],
  ['Somebody', '12', 'Has been shipped via Somebody - tracking #12'],
])('a parcel with %s can be followed where its pages are known', (shipper_name, shipping_id, text) => {
  const step = stepOf({ status: 'Shipped', status_id: 2, created_at: '2027-01-02' }, { points: 1, reward: { name: '' }, shipper_name, shipping_id })
  expect(String(step.text)).toContain(text)
})
