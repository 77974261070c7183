import { nextTick } from 'vue'
import { Orvia } from '@/core/orvia'

/** Sets the page and section of later analytics events. The click that led here still has the old ones. */
export function updateMixpanelText(pageName?: string, sectionName?: string) {
  void nextTick(() => {
    Orvia.rootScope.mixpanelPageName = pageName
    Orvia.rootScope.mixpanelSectionName = sectionName
  })
}
