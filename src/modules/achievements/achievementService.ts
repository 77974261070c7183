/*
 * Fetches the member's level and badges, and asks the server whether badges have been earned.
 * Requests start from `#part`, which marks them as background work. Answers with badge pictures
 * also pass through `#withKnownImages`, whose memory the list and the detail page share, so a
 * badge keeps one picture address on both. Importing the module registers the service.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { Rank } from '@/modules/health_journey/journeysService'

export interface MemberLevel extends Rank {
  level_position?: number
  /** From 0 to 5. */
  rank_position?: number | string
  colors?: { pill?: string, pill_text?: string }
}
export interface AchievementUserSection {
  first_name: string
  last_name: string
  profile_pic?: string | null
  /** `current_level` is missing below the first level, `next_level` at the top one. */
  level_details: { total_earned_points: number, current_level?: Partial<MemberLevel> | null, next_level?: Partial<MemberLevel> | null }
}
/** `received_at` is missing until the member has earned it. `title_raw` is untranslated. */
export interface AchievementBadge { id: number, title: string, title_raw?: string, image?: string | null, received_at?: string | null }
export interface BadgePage { count: number, results: AchievementBadge[] }
export interface BadgeDetail {
  title: string
  sub_title?: string
  image?: string | null
  /** Tasks may hold markup. */
  requirements?: { completed_tasks?: string[] | null, remaining_tasks?: string[] | null } | null
}
export interface UnlockedBadge { id: number, title: string, image?: string }

const { achievement: { badge_detail, badge_section, update_member_badge, user_section } } = OV_CONSTANTS.APIUrls.endpoints

export class AchievementService {
  constructor(private services: Services) {}
  #part = (...path: (string | number)[]) => this.services.Divurodarez.one(...path).inBackground()
  #images = new Map<number, string>()
  /**
   * One end for the whole map, in ms since 1970. At 0 it has already passed, so the first call
   * clears a map that is still empty.
   */
  #imagesEnd = 0

  getAchievementUserSectionDetail = () => this.#part(user_section).get<AchievementUserSection>()
  getAchievementBadgeSectionDetail = async (query: { page: number }) => {
    const page = await this.#part(badge_section).get<BadgePage>(query)
    // `recordsOf` makes an empty list of a missing one, so callers can go through `results`
    // without a check.
    return { ...page, results: this.#withKnownImages(recordsOf(page.results)) }
  }
  getBadgeDetail = async (id: number) => {
    const badge = await this.#part(badge_detail, id).get<BadgeDetail>()
    // The detail has no `id` of its own, so it is paired with the requested one. One item goes in
    // and one comes out, which is why `[0]` is there.
    return { ...badge, image: this.#withKnownImages([{ id, image: badge.image }])[0]!.image }
  }
  checkBadgeEligibility = (body: { badge_ids: number[] }) =>
    this.#part(update_member_badge).post<{ newly_unlocked_badges?: UnlockedBadge[] }>(body)

  /** Each answer has new addresses for the same pictures. Keeps the first ones for a while, to fetch no picture twice. */
  #withKnownImages<Item extends { id: number, image?: string | null }>(items: Item[]): Item[] {
    if (Date.now() > this.#imagesEnd) this.#images.clear()
    for (const { id, image } of items) {
      // A known picture is skipped before the end is moved, so showing the same badges again
      // doesn't prolong their stay. A new picture moves the end for all, including those stored
      // earlier.
      if (!image || this.#images.has(id)) continue
      this.#images.set(id, image)
      this.#imagesEnd = Date.now() + OV_CONSTANTS.SERVICE_CACHE_TIME.badges
    }
    // Returns copies and leaves the server's answer as it was. An item without a picture gets the
    // one known for its `id`, if there is one.
    return items.map((item) => ({ ...item, image: this.#images.get(item.id) ?? item.image }))
  }
}

declare module '@/core/orvia' {
  interface Services { achievementService: AchievementService }
}
Orvia.service('achievementService', (services) => new AchievementService(services))
