import { OV_CONSTANTS } from '@/core/constants'
import type { BottomTab, BottomTabsKey } from '@/core/constants/bottom_tabs'
import { isVelmont } from '@/core/edition'
import { pageOpens } from '@/core/guard/pathOpens'
import { Orvia } from '@/core/orvia'
import type { RouteParams, RouteState } from '@/core/routes'
import { wayBackIn } from '@/core/wayBack'

const { BOTTOM_TABS_LIST, MAX_TABS, SCREEN_VIEWS } = OV_CONSTANTS

export interface PageTab extends BottomTab {
  /** Replaces the title that goes with `tab_id`. */
  title?: string
}
export interface PageTabs {
  tabs: PageTab[]
  /** Tabs that "more" opens. */
  overflow: PageTab[]
}

/** Key of the tab list that a page belongs to. */
export function tabsKeyOf({ bottomTabKey, name }: RouteState, params: RouteParams): BottomTabsKey | undefined {
  if (isVelmont()) {
    // Velmont counts providers among the health pages.
    const { doctorProfile, doctorsList, addDoctorSuggestion, facilityProfile } = SCREEN_VIEWS
    const isProfile = [doctorProfile, facilityProfile].includes(name)
    const fromList = isProfile && wayBackIn(params).back === OV_CONSTANTS.params.doctorsList
    if (fromList || [doctorsList, addDoctorSuggestion].includes(name)) return 'MY_HEALTH_TABS'
  }
  return typeof bottomTabKey === 'function' ? bottomTabKey(params) : bottomTabKey
}

/** The tabs of a list that the acting member gets to see. */
export async function pageTabs(key: BottomTabsKey): Promise<PageTabs> {
  const { appStorage, conditionalTabService, deviceService } = Orvia.services
  if (appStorage.get('bottom_tab_disabled')) return { tabs: [], overflow: [] }
  const shown = await Promise.all(BOTTOM_TABS_LIST[key].map(async (tab): Promise<PageTab | undefined> => {
    if (tab.mobile_only && !deviceService.isMobileApp) return undefined
    if (tab.action_state && !pageOpens(tab.action_state)) return undefined
    if (tab.visibility && !await conditionalTabService.isTabVisible(tab.visibility).catch(() => false)) return undefined
    return tab.titleKey ? { ...tab, title: await conditionalTabService.getTabTitle(tab.titleKey) } : tab
  }))
  return foldTabs(shown.filter((tab) => !!tab))
}

/** Tabs that don't fit move behind "more", which is current on all their screens. */
function foldTabs(tabs: PageTab[]): PageTabs {
  if (tabs.length <= MAX_TABS) return { tabs, overflow: [] }
  const overflow = tabs.slice(MAX_TABS - 1)
  const more = { ...BOTTOM_TABS_LIST.MORE_OPTIONS[0]!, state: overflow.flatMap(({ state }) => state) }
  return { tabs: [...tabs.slice(0, MAX_TABS - 1), more], overflow }
}
