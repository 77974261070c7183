import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import type { FeaturedContent } from '../dashboardService'

/** What the client draws its members' attention to. */
export function DashboardFeatureContentCtrl({ commonUtils, dashboardService }: Services) {
  const vm = reactive({
    ajaxLoading: true,
    apiError: undefined as Markup | undefined,
    content: {} as FeaturedContent,
  })

  async function load() {
    try {
      vm.content = await dashboardService.getFeatureContentDetail()
    } catch (error) {
      if (!commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) {
        vm.apiError = translateMarkup(
          'An error occurred while loading featured content. [[aTag]]Please refresh.[[aTagEnd]] '
          + 'If problem persists, please contact us at [[email]].')
      }
    }
    vm.ajaxLoading = false
  }

  void load()
  return vm
}
export type DashboardFeatureContentCtrl = ReturnType<typeof DashboardFeatureContentCtrl>
