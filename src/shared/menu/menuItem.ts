import type { Section, SectionRights } from '@/core/guard/sectionPermissions'
import type { ClientInfo, ClientMenuItem as ConfiguredItem, MemberPermissions } from '@/core/settings/records'
import type { DestinationKey } from './destinations'

/** Keys that lead to no page of their own; `MenuCtrl` says what they do. */
export type Deed = 'emergencyCare' | 'liveChat' | 'primaryCare' | 'providerMessages' | 'urgentCare'
/** Where an entry leads. The symptom checker's entry is disabled and leads nowhere. */
export type MenuKey = DestinationKey | Deed | 'patientPortal' | 'symptomChecker'

/** One way into a part of the app, in the side menu and on the dashboard. */
export interface MenuItem {
  id: string
  title?: string
  /** Shorter, for the dashboard and narrow screens. */
  title_mobile?: string
  state?: MenuKey
  /** Takes precedence over `state`. */
  default_sub_item_id?: MenuKey
  /** Outside URL; takes precedence over `state` and `default_sub_item_id`. */
  link?: string
  on_click?: () => void
  /** States in which this is the current entry. */
  select?: string[]
  /** Whether the viewer may open it. Without this field a sub-entry shows, but an entry doesn't. */
  permission?: boolean
  hidden?: boolean
  disabled?: boolean
  /** Place in the side menu. */
  order?: number
  /** Place on the dashboard and in the menu of narrow screens. */
  order_mobile?: number
  /** One of `OV_CONSTANTS.PLATFORM`: whether the side menu, the dashboard and narrow screens, or both may show the entry. */
  platform?: string
  icon?: string
  image?: string
  /** Icon and picture for the side menu. Without them it shows `icon`. */
  desktop_icon?: string
  desktop_icon_url?: string
  /** Analytics events: of a tile or sub-entry, and of an entry of the side menu. */
  mixpanel_event?: string
  mixpanel?: string
  sub_items?: MenuItem[]
  /** A sub-entry that is also a tile of its own, unless `main_menu_hidden`. */
  show_in_mobile?: boolean
  main_menu_hidden?: boolean
}

/** An entry of a client's own menu. Its values replace ours. */
export interface ClientMenuItem extends ConfiguredItem, Omit<MenuItem, 'sub_items'> {
  allowed_access?: boolean
  click_disabled?: boolean
  icon_url?: string
  dashboard_order?: number
  external_link?: string
  translated_title?: string
  translated_title_mobile?: string
  subitem_visible_in_mobile?: boolean
  sub_items?: ClientMenuItem[]
}

/** All that decides what somebody finds in the menu. */
export interface Viewer {
  /** What the member, or a helper acting for them, may see; empty until it is known. */
  rights: Partial<Record<Section, SectionRights>>
  permissions: MemberPermissions
  client: ClientInfo
  isVelmont: boolean
  isBrookhale: boolean
  isDemo: boolean
  isGuest: boolean
  isSpanish: boolean
  isMobileView: boolean
  isDashboard: boolean
  appName: string
  kinfoldTerm: string
  claimsPageName: string
  virtualHealthTabName: string
  /** Pages of the patient portal that are open to the member. */
  portalTiles: Record<string, boolean>
  hasMessaging: boolean
  hasWellnessPrograms: boolean
  hasProgramResources: boolean
  hasCovidTracker: boolean
  hasPriceCompare: boolean
  /** Visits by telephone, for adults whose organisation offers them. */
  hasTalkToDoctor: boolean
  hasMarketplace: boolean
  hasProviderSearch: boolean
  hasLiveChat: boolean
  myBenefitsSectionId?: number
  journeyId?: number
  planCount: number
}
