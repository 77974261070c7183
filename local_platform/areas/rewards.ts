/*
 * Serves the reward shop, the points history and the badges from fixed sample lists plus one
 * changeable account per member. Handlers fetch the account through accountOf and change it in
 * place, so they rely on platform.own handing back the same object each time. Points left to spend
 * and points earned are separate: a claim lowers the first, while levels follow the sum of the
 * second. Rewards, partners and badges have ids that are their list position plus one, so
 * reordering a list changes what stored ids refer to.
 */
import type { AchievementBadge, AchievementUserSection, BadgeDetail, MemberLevel } from '@/modules/achievements/achievementService'
import { BY_MAIL, BY_POST } from '@/modules/health_journey/rewards/rewardsService'
import type {
  PointsEntry, PointsHistoryPage, Reward, RewardClaimDetail, RewardDetail, RewardList, RewardOrder, RewardOrderDetail, RewardPartner,
} from '@/modules/health_journey/rewards/rewardsService'
import { Refusal } from '../platform'
import type { Asked, Handlers, Whose } from '../platform'
import { at, day, home } from '../world'
import { drawingAddress } from './files'

const ACHIEVED = 'Already achieved this target.You can claim it now.'

// Rewards

const partners = [
  { id: 1, name: 'Northside Sports', website: 'https://northside.example/', about: 'Everything for people who like to move, since 1974.' },
  { id: 2, name: 'Elm Street Pharmacy', website: 'https://elm-street.example/', about: 'Your pharmacy around the corner.' },
  { id: 3, name: 'Five Points Yoga', website: null, about: 'Classes for every body.' },
]
/**
 * The partner is an id counted from 1, hence the minus one wherever partners is read.
 */
type Sample = [name: string, points: number, partner: number, type: number, icon: string, about: string]
/**
 * The starting orders in accountOf pick entries by index, and their prices are part of the
 * starting balance, so changing a price or the order here affects both.
 */
const samples: Sample[] = [
  ['Fitness Watch', 1_200, 1, BY_POST, 'watch', '<p>Counts your steps, your sleep and your heart beat.</p><ul><li>Seven days on one charge</li><li>Large digits, three bands</li></ul>'],
  ['$10 Elm Street Pharmacy Gift Card', 500, 2, BY_MAIL, 'credit-card', '<p>For everything but prescriptions.</p>'],
  ['Cooling Pillow', 800, 2, BY_POST, 'bed', '<p>Stays cool all night.</p>'],
  ['Ten Yoga Classes', 1_600, 3, BY_MAIL, 'person-simple-tai-chi', '<p>Ten classes of your choice, in the studio or at home. No class needs experience.</p>'],
  ['Steel Water Bottle', 300, 1, BY_POST, 'drop', '<p>Keeps drinks cold for a day.</p>'],
  ['Running Shoes Voucher', 3_200, 1, BY_MAIL, 'sneaker', '<p>For any pair in the store.</p>'],
]

interface Account {
  points: number
  earned: PointsEntry[]
  /** The day on which each badge was won, by the badge's id. */
  badges: Map<number, string>
  /**
   * Ids start at 1, so a plain truth test tells whether there is a goal. The starting goal, reward
   * 1 at 1,200 points, is beyond the starting 850, as reward.target demands.
   */
  goal?: number
  /**
   * Newest first. Each entry has the fields of both the list and the detail view, so
   * reward.history can return it unchanged for either.
   */
  orders: (RewardOrderDetail & RewardOrder)[]
}
/**
 * With isThere false the history holds only 'Reward claimed', as for a claim made just now.
 * Otherwise it ends in 'Delivered', and rewards sent by post also get 'Shipped'.
 */
function order(id: number, [name, points, partner, type, icon, about]: Sample, daysAgo: number, isThere = true): Account['orders'][number] {
  // later counts days after the claim: for an order 20 days ago, shipping gets the offset 2 - 20 =
  // -18 and delivery 5 - 20 = -15.
  const step = (status: string, status_id: number, later = 0) => ({ status, status_id, created_at: at(later - daysAgo) })
  // The last entry becomes the order's status, so the current step must stay at the end whatever
  // the dates are.
  const status_history = [...isThere && type === BY_POST ? [step('Shipped', 2, 2)] : [], step('Reward claimed', 1), ...isThere ? [step('Delivered', 4, 5)] : []]
  return {
    id, points, status: status_history.at(-1)!.status, redeemed_date: day(-daysAgo), status_history, shipper_name: 'UPS', shipping_id: '1Z 999 AA1',
    reward: { name, image: drawingAddress(icon), about, reward_partner: partners[partner - 1] },
  }
}
const NOTES = ['Completed a challenge', 'Walked on five days', 'Answered a questionnaire']
/**
 * Newest first, at offsets -1, -5 and so on down to -189, then -192. Points repeat 25, 50, 75, so
 * 48 entries give 16 * 150 = 2,400, and joining makes it 2,450. The three starting orders cost 300
 * + 800 + 500 = 1,600, which leaves the 850 set in accountOf. Change these numbers together.
 */
const earlier = (): PointsEntry[] => [
  ...Array.from({ length: 48 }, (_, index) => ({ note: NOTES[index % 3]!, created_at: at(-1 - index * 4), points: 25 + index % 3 * 25 })),
  { note: 'Joined the health journey', created_at: at(-192), points: 50 },
]
/** `points` are those left to spend, `earned` says how points were earned, and `goal` is the reward that the member saves for. */
export const accountOf = ({ member, platform }: Whose) => platform.own(member, 'rewards', (): Account => member.journey === 'new'
  ? { points: 0, earned: [], badges: new Map(), orders: [] }
  : {
    points: 850, earned: earlier(), badges: new Map([1, 2, 3, 4, 5, 6, 7].map((id) => [id, day((1 - id) * 9)])),
    goal: member.journey === 'with a goal' ? 1 : undefined,
    orders: [order(1, samples[4]!, 20), order(2, samples[2]!, 75), order(3, samples[1]!, 130)],
  })
/**
 * Claims don't touch the entries, so this sum, and the level based on it, doesn't fall when points
 * are spent.
 */
export const earnedBy = (asked: Whose) => accountOf(asked).earned.reduce((sum, { points }) => sum + points, 0)
/** Adds to the points earned, and to those left to spend. */
export function earn(whose: Whose, note: string, points: number) {
  const account = accountOf(whose)
  // The balance is stored, not derived from the entries, so both have to change together. The new
  // entry goes to the front because the timeline cuts its pages from there.
  account.points += points
  account.earned.unshift({ note, created_at: new Date().toISOString(), points })
}

/**
 * Takes the index in the full samples list, counted from 0, since both the id and the goal test
 * derive from it.
 */
const rewardOf = ([name, points, , , icon]: Sample, index: number, { goal }: Account): Reward =>
  ({ id: index + 1, name, points, image: drawingAddress(icon), is_targeted: goal === index + 1 })
/**
 * Without a goal the result is an empty object, not undefined.
 */
export function goalOf(asked: Asked): Partial<Reward> {
  const account = accountOf(asked)
  return account.goal ? rewardOf(samples[account.goal - 1]!, account.goal - 1, account) : {}
}
function find(asked: Asked) {
  // A missing or non-numeric id becomes NaN and '0' becomes index -1. Both find nothing and end in
  // the 404 below, as does '7' with six samples.
  const sample = samples[Number(asked.ids[0]) - 1]
  if (!sample) throw new Refusal(404, { detail: 'Not found.' })
  return sample
}

function listOf(asked: Asked): RewardList {
  const account = accountOf(asked)
  const [brands, types] = [asked.every('reward_partner'), asked.every('reward_type')]
  // Values within one filter are alternatives, while the filters must hold together, and an empty
  // filter lets everything through. With 850 points, enough_points leaves the gift card, the
  // pillow and the bottle.
  const isWanted = ([, points, partner, type]: Sample) => (!brands.length || brands.includes(String(partner)))
    && (!types.length || types.includes(String(type))) && (asked.query.enough_points !== 'true' || points <= account.points)
  // flatMap filters and converts in one pass, keeping the index of the full list. Filtering first
  // would renumber the rewards and give them wrong ids.
  const rewards = samples.flatMap((sample, index) => isWanted(sample) ? rewardOf(sample, index, account) : [])
  return { rewards, member_current_points: account.points }
}

function detailOf(asked: Asked): RewardDetail {
  const sample = find(asked)
  const account = accountOf(asked)
  const reward = rewardOf(sample, Number(asked.ids[0]) - 1, account)
  return {
    ...reward, about: sample[5], reward_partner: partners[sample[2] - 1], member: { current_points: account.points },
    any_other_reward_targeted: !!account.goal && !reward.is_targeted,
  }
}

/**
 * Only checks that the points suffice and takes nothing. A balance equal to the price is enough.
 * Both the claim form and its confirmation call it, so the balance is tested again at the moment
 * of payment.
 */
function payFor(asked: Asked) {
  const sample = find(asked)
  const account = accountOf(asked)
  if (sample[1] > account.points) throw new Refusal(400, { data: { non_field_errors: ['You need more points.'] } })
  return { account, sample }
}

const PAGE = 10

// Achievements

const level = (level_position: number, level_name: string, rank_name: string, points: number, pill: string): MemberLevel =>
  ({ level_position, rank_position: level_position - 1, level_name, rank_name, points, colors: { pill, pill_text: '#0f2b31' } })
/**
 * Must stay sorted by points, since the current level is the last one whose threshold is reached.
 * The first threshold of 0 makes sure that a member without points has a level too.
 */
export const levels = [
  level(1, 'Level 1', 'Starter', 0, '#d6e3b5'), level(2, 'Level 2', 'Explorer', 1_000, '#b5dbe2'),
  level(3, 'Level 3', 'Pathfinder', 2_500, '#e5c8e8'), level(4, 'Level 4', 'Guide', 5_000, '#f2b632'),
]

/**
 * The id of the first entry in BADGES, which therefore has to keep its place.
 */
const FIRST_STEPS = 1
const BADGES: [name: string, ...tasks: string[]][] = [
  ['First Steps', 'Complete your first challenge'], ['Heart Listener', 'Measure your blood pressure', 'Measure it once more a week later'],
  ['Flu Fighter', 'Get your flu shot'], ['Good Sleeper', 'Sleep for <b>seven hours</b> on five nights'],
  ['Never Missed a Dose', 'Take every dose for a month'], ['Brings a Friend', 'Invite a friend'],
  ['Eight Glasses', 'Drink <b>eight glasses</b> of water on five days'], ['Bright Smile', 'See your dentist', 'Go back for the next cleaning'],
  ['Quiz Champion', 'Answer all questions of three quizzes right'],
]
/**
 * Nine names repeated over five rounds make 45 badges. Index 9 is in round 1 and becomes 'First
 * Steps 2' with id 10; from that round on, the single yearly task replaces the original ones.
 */
const badges = Array.from({ length: 45 }, (_, index) => {
  const [name, ...tasks] = BADGES[index % BADGES.length]!
  const round = Math.floor(index / BADGES.length)
  return { id: index + 1, title: round ? `${name} ${round + 1}` : name, tasks: round ? ['Keep it up for another year'] : tasks }
})
/**
 * Sorted by id, not by the day of winning, because it walks the full list and keeps what the
 * account holds.
 */
export const badgesOf = (asked: Asked) => badges.flatMap(({ id, title }) => accountOf(asked).badges.has(id) ? { id, title } : [])
/** Gives the badge for the first completed challenge. Returns the ids of new badges. */
export function winFirstBadge(asked: Asked) {
  const won = accountOf(asked).badges
  // Repeated calls do nothing and keep the first date. Members who aren't new start with badges 1
  // to 7, so for them the result is empty.
  if (won.has(FIRST_STEPS)) return []
  won.set(FIRST_STEPS, day())
  return [FIRST_STEPS]
}

/**
 * reward.list and reward.history each serve two views: an id in the request selects the details,
 * no id the list.
 */
export const rewards: Handlers = {
  'reward.list': { GET: (asked) => asked.ids[0] ? detailOf(asked) : listOf(asked) },
  'reward.target': {
    POST: (asked) => {
      const account = accountOf(asked)
      const id = Number(asked.ids[0])
      // Saving up makes sense only for what the member can't pay yet: with 850 points, the pillow
      // at 800 is refused and the watch at 1,200 accepted. find also turns away unknown ids before
      // the goal changes.
      if (find(asked)[1] <= account.points) throw new Refusal(400, ACHIEVED)
      // Works as a switch: the current goal's id clears it, another id replaces it.
      account.goal = account.goal === id ? undefined : id
    },
  },
  'reward.claim': {
    GET: (asked): RewardClaimDetail => {
      const { sample } = payFor(asked)
      // The profile wins over home, which only fills in fields that the profile lacks. Picking the
      // five names keeps other profile fields out of the reply.
      const { address_line_1, address_line_2, city, state, zipcode } = { ...home, ...asked.member.profile }
      return {
        reward_type: sample[3], email: asked.member.email, phone: asked.member.phone, address: { address_line_1, address_line_2, city, state, zipcode },
      }
    },
  },
  'reward.claim_confirm': {
    POST: (asked) => {
      // Throws for an unknown reward or too few points before anything is changed, so a failed
      // claim leaves no half-made order.
      const { account, sample } = payFor(asked)
      account.points -= sample[1]
      // A claimed reward is no longer something to save for; a goal set on another reward stays.
      if (account.goal === Number(asked.ids[0])) account.goal = undefined
      account.orders.unshift(order(asked.platform.newId(), sample, 0, false))
    },
  },
  'reward.history': {
    GET: (asked) => {
      const { orders } = accountOf(asked)
      if (!asked.ids[0]) return orders
      // Ids from the request are text while orders hold numbers, hence the conversion.
      const order = orders.find(({ id }) => String(id) === asked.ids[0])
      if (!order) throw new Refusal(404, { detail: 'Not found.' })
      return order
    },
  },
  rewards_filter_choices: {
    GET: () => ({
      reward_types: [{ id: BY_MAIL, display_text: 'By Email' }, { id: BY_POST, display_text: 'By Mail' }],
      reward_partners: partners.map(({ id, name }) => ({ id, display_text: name })),
    }),
  },
  reward_partner_detail: {
    GET: (asked): RewardPartner => {
      const partner = partners[Number(asked.ids[0]) - 1]
      if (!partner) throw new Refusal(404, { detail: 'Not found.' })
      const account = accountOf(asked)
      return {
        ...partner, partner_benefits: partner.id === 3 ? [] : [{ name: 'Ten percent off' }, { name: 'Free delivery' }],
        rewards: samples.flatMap((sample, index) => sample[2] === partner.id ? rewardOf(sample, index, account) : []),
      }
    },
  },
  rewards_timeline: {
    GET: (asked): PointsHistoryPage => {
      const { earned: all } = accountOf(asked)
      const page = Number(asked.query.page ?? 1)
      const results = all.slice((page - 1) * PAGE, page * PAGE)
      // The first page may be empty, as for a new member, but later ones may not. The 49 starting
      // entries fill five pages, the last with nine, so page 6 is refused.
      if (page > 1 && !results.length) throw new Refusal(404, { detail: 'Invalid page.' })
      return { count: all.length, total_points: earnedBy(asked), results }
    },
  },

  'achievement.user_section': {
    GET: (asked): AchievementUserSection => {
      const total_earned_points = earnedBy(asked)
      // 2,450 points reach level 2 at 1,000 but not level 3 at 2,500. At the highest level
      // next_level is undefined.
      const place = levels.findLastIndex(({ points }) => points <= total_earned_points)
      return {
        first_name: asked.member.first_name, last_name: asked.member.last_name, profile_pic: null,
        level_details: { total_earned_points, current_level: levels[place], next_level: levels[place + 1] },
      }
    },
  },
  'achievement.badge_section': {
    GET: (asked) => {
      // Pages hold 20 badges, independent of PAGE. Page 3 has the last five, and a page beyond
      // that is an empty list, not a refusal.
      const start = (Number(asked.query.page ?? 1) - 1) * 20
      return {
        count: badges.length, results: badges.slice(start, start + 20).map(({ id, title }): AchievementBadge =>
          ({ id, title, title_raw: title, image: null, received_at: accountOf(asked).badges.get(id) ?? null })),
      }
    },
  },
  'achievement.badge_detail': {
    GET: (asked): BadgeDetail => {
      const badge = badges[Number(asked.ids[0]) - 1]
      if (!badge) throw new Refusal(404, { detail: 'Not found.' })
      const { id, tasks, title } = badge
      const isWon = accountOf(asked).badges.has(id)
      // Badges that aren't won yet lack one task; for new members, all of them.
      const done = isWon ? tasks.length : asked.member.journey === 'new' ? 0 : tasks.length - 1
      return {
        title, sub_title: isWon ? 'You have it!' : 'Small steps lead there.', image: null,
        requirements: { completed_tasks: tasks.slice(0, done), remaining_tasks: tasks.slice(done) },
      }
    },
  },
  'achievement.update_member_badge': {
    // Gives out nothing itself: it returns those of the requested badges that the member already
    // holds. The ids must be numbers, since includes doesn't match '1' with 1.
    POST: (asked) => ({ newly_unlocked_badges: badgesOf(asked).filter(({ id }) => (asked.body.badge_ids as number[]).includes(id)) }),
  },
}
