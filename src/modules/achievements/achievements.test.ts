import { expect, test, vi } from 'vitest'
import type { Services } from '@/core/orvia'
import { wordsOf } from '../health_journey/rewards/RewardHistoryDetailCtrl'
import { RewardTimelineCtrl } from '../health_journey/rewards/RewardTimelineCtrl'
import { RewardsService } from '../health_journey/rewards/rewardsService'
import { levelProgress } from './achievement_detail/levelProgress'
import { AchievementService } from './achievementService'

const level = (points: number) => ({ level_name: 'Level 3', rank_name: 'Guide', points })

// All cases have 1,250 points, so they differ only in the levels. In the last one the next level
// has nothing but a null name and counts as missing. The current one has a name and so counts,
// with its unknown points shown as 0.
test.each([
  ['between two levels', level(1_000), level(2_500), { heading: 'Reach Level 3 Guide with 2,500 points!', value: 250, maximum: 1_500 }],
  ['before the first', null, level(2_500), { heading: 'Reach Level 3 Guide with 2,500 points!', value: 1_250, maximum: 2_500 }],
  ['at the top', level(1_000), null, { heading: '1,250 points / 1,000 points', value: 1_250, maximum: 1_000 }],
  ['without any level', {}, {}, undefined],
  ['at a level whose points nobody told', { level_name: 'Level 3', points: null } as never, { level_name: null } as never, { heading: '1,250 points / 0 points', value: 1_250, maximum: 0 }],
])('%s', (_, current_level, next_level, progress) => {
  expect(levelProgress({ current_level, next_level, total_earned_points: 1_250 })).toEqual(progress)
})

test('members who may not see points read none', () => {
  // The first heading loses its points but still names the level. At the top the heading would
  // consist of points alone, so there is no progress at all.
  const headings = [level(2_500), {}].map((next_level) =>
    levelProgress({ current_level: level(1_000), next_level, total_earned_points: 1_250 }, false)?.heading)
  expect(headings).toEqual(['Reach Level 3 Guide', undefined])
})

// The number with a space and an "&" shows that it is encoded twice over: for the address in the
// link, and for markup in the visible text. The second case has the status as text, and a carrier
// without a known page gets no link.
test.each([
  ['UPS', 2, '1Z 999&x', '<a href="https://www.ups.com/track?tracknum=1Z%20999%26x">tracking #1Z 999&amp;x</a>'],
  ['Somebody', '2' as never, '12', 'Has been shipped via Somebody - tracking #12'],
])('a parcel with %s can be followed where its pages are known', (shipper_name, status_id, shipping_id, text) => {
  const words = wordsOf({ status: 'Shipped', status_id, created_at: '2027-01-02' }, { points: 1, reward: { name: '' }, shipper_name, shipping_id })
  expect(String(words)).toContain(text)
})

test('the points go on where nobody knows how long a page is', async () => {
  const pages = [[{ note: 'Walked' }], [{ note: 'Slept' }], null]
  // The answer has neither a count nor a next page, so the list can only learn that it is complete
  // from a page without results.
  const getRewardTimeline = async ({ page }: { page: number }) => ({ results: pages[page - 1], total_points: 20 })
  const { entries } = RewardTimelineCtrl({ rewardsService: { getRewardTimeline } } as unknown as Services)
  for (const page of pages) {
    await vi.waitFor(() => expect(entries.isLoading).toBe(false))
    // Asks for more after each of the two filled pages. The third answer has null for its results,
    // which adds no row and completes the list.
    if (page) await entries.more()
  }
  expect([entries.rows.length, entries.isComplete]).toEqual([2, true])
})

test('a platform without a first page of points has none to tell', async () => {
  // A 404 for the very first page counts as an empty, complete list. `error` stays undefined, so
  // the member sees no failure.
  const getRewardTimeline = () => Promise.reject(Object.assign(new Error(), { status: 404 }))
  const { entries } = RewardTimelineCtrl({ rewardsService: { getRewardTimeline } } as unknown as Services)
  await vi.waitFor(() => expect(entries).toMatchObject({ isComplete: true, error: undefined }))
})

test('where the platform has none, there are no rewards, partners, orders or badges, and no failure', async () => {
  const answering = (answer: unknown) => {
    // `inBackground` returns the same element, so the chain of calls ends in `get` whatever path
    // was asked for.
    const element = { inBackground: () => element, get: async () => answer }
    return { Divurodarez: { one: () => element } } as unknown as Services
  }
  expect(await new RewardsService(answering({ rewards: null })).getRewards({})).toEqual({ rewards: [] })
  // Covers both kinds of gap: a null inside a list is dropped, and a null in place of a list
  // becomes an empty one.
  expect(await new RewardsService(answering({ partner_benefits: [null], rewards: null })).getRewardPartnerDetails(1)).toEqual({ partner_benefits: [], rewards: [] })
  expect(await new RewardsService(answering(null)).getRewardHistory()).toEqual([])
  expect(await new AchievementService(answering({ results: null })).getAchievementBadgeSectionDetail({ page: 1 })).toEqual({ results: [] })
})
