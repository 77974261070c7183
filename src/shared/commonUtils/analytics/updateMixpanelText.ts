import { nextTick } from 'vue'
import { Orvia } from '@/core/orvia'

/** Names the page and the section that stand before later events; what led here still carries the old ones. */
export function updateMixpanelText(pageName?: string, sectionName?: string) {
  void nextTick(() => {
    Orvia.rootScope.mixpanelPageName = pageName
    Orvia.rootScope.mixpanelSectionName = sectionName
  })
}
