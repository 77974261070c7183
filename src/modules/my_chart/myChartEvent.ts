/*
 * Turns an action in a portal dialog into a tracking event, with a prefix chosen by the current
 * screen.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { termOfKinfold } from '@/shared/behaviours/addKinfoldTerm'

const { DASHBOARD_MIXPANEL_TEXT, MYCHART_MIXPANEL_TEXT, MYCHART_SUB_MIXPANEL: SUB } = OV_CONSTANTS

/** Reports events of the portal's dialogs, on three screens only. */
export async function createMyChartMixPanelEvent(action?: string) {
  const { mixPanelService } = Orvia.services
  // Functions, so that the family's term is looked up only on the `kinfold` screen.
  const prefixes: Record<string, () => Promise<string> | string> = {
    dashboard: () => `${DASHBOARD_MIXPANEL_TEXT} - ${SUB.CONNECT}`,
    introduction: () => `${MYCHART_MIXPANEL_TEXT} - ${SUB.LOGIN}`,
    kinfold: async () => `${await termOfKinfold()} - ${SUB.CONNECT}`,
  }
  // Chosen before the first await, so a change of screen meanwhile can't alter it.
  const prefix = prefixes[router.globals.current.name ?? '']
  if (prefix && action) mixPanelService.trackEvent(`${await prefix()} - ${action}`)
}
