/*
 * Backs a page about one badge: its loader checks the member's permission before it asks for the
 * badge, then splits the requirements into done and open tasks.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'

export function BadgeDetailCtrl(
  { achievementService, commonUtils, dynamicSettingsService, mixPanelService }: Services, { params }: ScreenInputs,
) {
  return reactive({
    title: commonUtils.getTranslatedTitle('badge_details'),
    failure: translateMarkup('An error occurred while getting badge details. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'),
    /** Null for members whose client has no badges. */
    badge: loading(async () => {
      const { member_permissions } = await dynamicSettingsService.memberDynamicSettings()
      // Ends before the badge request, so a missing permission gives null rather than a failed
      // load.
      if (!member_permissions?.reward_system_permission?.badge_permission) return null
      const badge = await achievementService.getBadgeDetail(params.badgeId as number)
      // The fallback object lets a badge without requirements load too: both lists are then
      // undefined when they reach `recordsOf`.
      const { completed_tasks, remaining_tasks } = badge.requirements ?? {}
      return { ...badge, done: recordsOf(completed_tasks), open: recordsOf(remaining_tasks) }
    }),
    goBack() {
      // Without a raw title in the params nothing is tracked, but the member is still led back.
      if (params.badgeRawTitle) mixPanelService.trackEvent(`${OV_CONSTANTS.ACHIEVEMENTS_MIXPANEL_TEXT} - ${params.badgeRawTitle as string} - Clicked Back`)
      void leadBack('achievement_details')
    },
  })
}
export type BadgeDetailCtrl = ReturnType<typeof BadgeDetailCtrl>
