/*
 * Prepares the achievements page: the member's level with its progress, and an endless list of
 * badges. Both parts read the member's permissions first and request only what these allow.
 * `loadMember` also sets whether journeys and points may show, and `progress` follows from its
 * result and `hasPoints`. After something was sent, the level is loaded again and the list starts
 * over.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { endlessList } from '@/core/loading/endlessList'
import { loading } from '@/core/loading/loading'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { rememberPlace } from '@/core/rememberPlace'
import { whenSent } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import type { ProfilePhoto } from '@/shared/profile_image_input/profilePhoto'
import type { AchievementBadge } from '../achievementService'
import { levelProgress } from './levelProgress'
import type { LevelProgress } from './levelProgress'

const BADGE_PAGE_LIMIT = 20

/** The member's level, and the badges won and still to win. */
export function AchievementDetailCtrl(services: Services) {
  const { achievementService, commonUtils, dynamicSettingsService, mixPanelService, profileService } = services
  const track = (action: string) =>
    mixPanelService.trackEvent(`${OV_CONSTANTS.ACHIEVEMENTS_MIXPANEL_TEXT} - Achievements - Clicked ${action}`)
  const permissions = async () => (await dynamicSettingsService.memberDynamicSettings()).member_permissions ?? {}

  const vm = reactive({
    title: commonUtils.getTranslatedTitle('achievement_details'),
    failure: translate('An error occurred while getting achievements details.') + translate(OV_CONSTANTS.API_ERROR_WITH_EMAIL),
    mayOpenJourney: false,
    hasPoints: true,
    /** Null for members whose client has no levels. */
    member: loading(loadMember),
    progress: computed((): LevelProgress | undefined => vm.member.data ? levelProgress(vm.member.data.level_details, vm.hasPoints) : undefined),
    badges: endlessList<AchievementBadge>(async (page) => {
      // Without the permission the list ends at once, as an empty page with no `next`.
      if (!(await permissions()).reward_system_permission?.badge_permission) return { results: [] }
      const { count, results } = await achievementService.getAchievementBadgeSectionDetail({ page })
      // With 45 badges, page 2 has more to come, as 40 < 45, and page 3 is the last, as 60 is not.
      return { results, next: page * BADGE_PAGE_LIMIT < count }
    }),
    photo: undefined as ProfilePhoto | undefined,
    openJourney(from: string) {
      track(from)
      void openPage('journeys')
    },
    openBadge({ id: badgeId, title_raw: badgeRawTitle }: AchievementBadge) {
      // The untranslated title keeps the tracked name the same in every language.
      track(badgeRawTitle ?? '')
      void openPage('badge_details', { badgeId, badgeRawTitle })
    },
  })

  rememberPlace('achievement_details')
  whenSent(() => {
    void vm.member.load()
    void vm.badges.restart()
  })
  async function loadMember() {
    // Whatever touches `vm` comes after this `await`. `loading` is called while `vm` is still
    // being built, so it couldn't be used earlier if loading begins at once.
    const { journey_permission, points_permission, reward_system_permission } = await permissions()
    // The badges need these permissions, too, so load them again if they have failed.
    if (vm.badges.error) void vm.badges.more()
    vm.mayOpenJourney = !!journey_permission
    // Points show unless they are expressly forbidden, so a missing permission counts as granted.
    // Journeys and levels, in contrast, need a permission that is set.
    vm.hasPoints = points_permission !== false
    if (!reward_system_permission?.level_rank_permission) return null
    const [section, profile] = await Promise.all([
      achievementService.getAchievementUserSectionDetail(), profileService.getProfile().catch(() => undefined),
    ])
    const { level_details, profile_pic } = section
    return {
      ...section, profile_pic: profile?.user?.profile_pic || profile_pic,
      level_details: { ...level_details, total_earned_points: level_details?.total_earned_points ?? 0 },
    }
  }
  return vm
}
export type AchievementDetailCtrl = ReturnType<typeof AchievementDetailCtrl>
