/*
 * Describes the records of rewards, claims, orders and points and fetches them from the platform.
 * Each request is built by `#part` from path pieces and runs in the background, leaving it to the
 * callers to report errors. Lists mostly pass through `recordsOf` before they reach a screen.
 * Importing the module registers the service under the name that the controllers take from
 * `Services`.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { Address } from '@/shared/commonUtils/text/getFullAddress'
import type { Choice } from '@/shared/records/choice'

export interface Reward { id: number, name: string, points?: number, is_targeted?: boolean, image?: string | null }
export interface RewardList { rewards: Reward[], member_current_points?: number | null }
export interface RewardFilterChoices { reward_types?: Choice[], reward_partners?: Choice[] }
/**
 * Holds ids, while the filter dialog works with whole choices. `RewardsCtrl` does the mapping.
 */
export interface RewardQuery { reward_partner?: number[], reward_type?: number[], enough_points?: boolean }

export interface RewardDetail extends Reward {
  /** May hold markup. */
  about?: string
  reward_partner?: { id: number, name: string }
  member?: { current_points?: number | null } | null
  /**
   * Tells whether a different reward is the goal, which is why setting this one asks for
   * confirmation first.
   */
  any_other_reward_targeted?: boolean
}

/** Values of `reward_type`: sent by email, or by post. */
export const BY_MAIL = 1
export const BY_POST = 2
/**
 * Contact details may be missing. The claim page then has the member fill them in.
 */
export interface RewardClaimDetail { reward_type: number, email?: string, phone?: string, address?: Address }
/**
 * Either an email or an address with a phone number, depending on `reward_type`.
 */
export type RewardClaim = { email?: string } | (Address & { phone_number?: string })

export interface RewardPartner {
  name: string
  image?: string | null
  about?: string
  website?: string | null
  partner_benefits?: { name: string }[]
  rewards?: Reward[]
}
/**
 * Carries the reward's name but not its id, so a claim can be recognised by name alone.
 */
export interface RewardOrder {
  id: number
  reward?: { name: string, image?: string | null } | null
  points?: number
  status: string
  redeemed_date: string
}
/** `status_id` 2 is "shipped". */
export interface RewardOrderStatus { status: string, status_id: number, created_at: string }
export interface RewardOrderDetail {
  reward?: { name?: string, image?: string | null, about?: string, reward_partner?: { id: number, name: string } } | null
  points?: number
  status_history?: RewardOrderStatus[]
  shipper_name?: string | null
  shipping_id?: string | null
}
export interface PointsEntry { note: string, created_at: string, points: number }
export interface PointsHistoryPage { count: number, total_points?: number | null, results: PointsEntry[] }

/**
 * Read once when the module loads. `claim` is the path that fetches the contact details, and
 * `claim_confirm` the one that places the order.
 */
const { reward: { claim, claim_confirm, history, list, target }, reward_partner_detail, rewards_filter_choices, rewards_timeline } =
  OV_CONSTANTS.APIUrls.endpoints

/** The screens show failures themselves. */
export class RewardsService {
  constructor(private services: Services) {}
  /**
   * Looks the client up at each call and not in the constructor, so it needn't be registered
   * before this service.
   */
  #part = (...path: (string | number)[]) => this.services.Divurodarez.one(...path).inBackground()

  /**
   * Empty lists are left out of the query, as spreading a length of 0 adds nothing: with partners
   * [4] and no types, `reward_partner` is sent and `reward_type` is not.
   */
  getRewards = ({ enough_points, reward_partner, reward_type }: RewardQuery) => this.#part(list).get<RewardList>({
    enough_points, ...reward_partner?.length && { reward_partner }, ...reward_type?.length && { reward_type },
  }).then((list) => ({ ...list, rewards: recordsOf(list.rewards) }))
  /**
   * An arrow field like its neighbours, so it keeps its `this` when `RewardsCtrl` hands it to
   * `loading` without a wrapper. A normal method would break there.
   */
  getRewardsFilterChoices = () => this.#part(rewards_filter_choices).get<RewardFilterChoices>()
    .then(({ reward_partners, reward_types }) => ({ reward_partners: recordsOf(reward_partners), reward_types: recordsOf(reward_types) }))
  getRewardDetails = (id: number) => this.#part(list, id).get<RewardDetail>()
  /** Makes the reward the member's goal. If it is the goal already, clears the goal. */
  targetRewardToggle = (id: number) => this.#part(list, id, target).post()
  getRewardClaimDetail = (id: number) => this.#part(list, id, claim).get<RewardClaimDetail>()
  /**
   * Nothing here keeps a reward from being ordered twice. `ClaimRewardCtrl` compares the order
   * history before it calls this.
   */
  claimReward = (body: RewardClaim, id: number) => this.#part(list, id, claim_confirm).post(body)
  getRewardPartnerDetails = (id: number) => this.#part(reward_partner_detail, id).get<RewardPartner>().then((partner) => ({
    ...partner, partner_benefits: recordsOf(partner.partner_benefits), rewards: recordsOf(partner.rewards),
  }))
  getRewardHistory = () => this.#part(list, history).get<RewardOrder[]>().then(recordsOf)
  /**
   * Passes the order on as it came. `RewardHistoryDetailCtrl` puts `status_history` through
   * `recordsOf` and sorts it.
   */
  getRewardHistoryDetail = (id: number) => this.#part(list, history, id).get<RewardOrderDetail>()
  getRewardTimeline = (query: { page: number }) => this.#part(rewards_timeline).get<PointsHistoryPage>(query)
}

/**
 * Adds the service to the shared type, so that `Orvia.services.rewardsService` is typed. The key
 * has to match the name registered below.
 */
declare module '@/core/orvia' {
  interface Services { rewardsService: RewardsService }
}
Orvia.service('rewardsService', (services) => new RewardsService(services))
