import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import { claims } from './entries/claims'
import { covid, navigator, support } from './entries/help'
import { journey } from './entries/journey'
import { myHealth } from './entries/myHealth'
import { demoPrograms, myBenefits, programs } from './entries/programs'
import { APPOINTMENT_LISTS, medicines, providers } from './entries/providers'
import { BOTH, DESKTOP, MOBILE, clicked } from './entries/shared'
import type { MenuItem, Viewer } from './menuItem'
import { hasSectionPermission, reads } from './sectionRights'

const { MARKETPLACE, ROUTE_STATES: S } = OV_CONSTANTS
type Entry = (viewer: Viewer) => MenuItem

const sharesKinfold = (viewer: Viewer) =>
  hasSectionPermission(viewer, 'kinfold') && !!viewer.permissions.kinfold_permission

const SHOP = 'themes/default/assets/images/marketplace-icon.svg'
const marketplace: Entry = (viewer) => ({
  id: 'marketplace-item', title: translate('Marketplace'), state: 'marketplace',
  permission: viewer.hasMarketplace && sharesKinfold(viewer), select: [MARKETPLACE], order: 20, order_mobile: 2,
  platform: BOTH, image: SHOP, desktop_icon_url: SHOP, mixpanel_event: clicked(MARKETPLACE),
})

export const home = (): MenuItem => ({
  id: 'dashboard-item', title: translate('Home'), state: 'dashboard', permission: true, order: 1, platform: DESKTOP,
  icon: 'location-home',
})

const kinfold: Entry = (viewer) => ({
  id: 'kinfold-item', title: viewer.kinfoldTerm, state: 'kinfold', permission: sharesKinfold(viewer),
  order: 4, order_mobile: viewer.hasMarketplace ? 8 : viewer.isVelmont ? 7 : 2, platform: BOTH,
  icon: viewer.isVelmont ? 'people-users' : 'people-kinfold', mixpanel_event: clicked('Kinfold'),
  sub_items: [
    {
      id: 'activity-subitem', title: translate('Activity'), state: 'kinfold',
      select: [S.KINFOLD, S.KINFOLD_PERMISSION, S.KINFOLD_PROFILE, S.KINFOLD_NO_ACCESS],
    },
    {
      id: 'addmember-subitem', title: translate('Add Member'), state: 'addKinfoldMember',
      select: [S.ADD_KINFOLD_MEMBER, S.ADD_PARENT_ATTESTATION],
    },
  ],
})

/** Visits from the patient portal. */
const visits: Entry = (viewer) => ({
  id: 'appointment-item', title: translate('Visits'), state: 'mychartTile_appointments', select: [S.APPOINTMENTS],
  permission: hasSectionPermission(viewer, 'mychartTile_appointments'), order: viewer.isVelmont ? 2 : 9,
  order_mobile: 5, platform: BOTH, icon: 'time-calender',
})

const calendar: Entry = (viewer) => ({
  id: 'calendar-item', title: translate('Calendar'), state: 'calendarMonthView',
  permission: hasSectionPermission(viewer, 'health-calendar'), hidden: viewer.isVelmont,
  select: [S.ADD_EDIT_CALENDAR_EVENT, S.CALENDAR_EVENT_DETAIL, S.HEALTH_CALENDAR_EVENTS_LIST, S.HEALTH_CALENDAR_MONTHS],
  order: 15, order_mobile: viewer.isVelmont ? 12 : 9, platform: BOTH, icon: 'calendar',
  mixpanel_event: clicked('Calendar'),
})

const counselor: Entry = (viewer) => ({
  id: 'Counselor-item', title: translate('Talk to a Counselor'), state: 'talkToACounselor', hidden: !reads(viewer, 'teladoc'),
  permission: !!viewer.permissions.talk_to_counsellor_permission, select: [S.LIFEWORKS], order: 16, order_mobile: 10,
  platform: BOTH, icon: 'communication-counselor', mixpanel_event: 'Menu - Talk to a Counselor',
})

const profile: Entry = (viewer) => ({
  id: 'profile-item', title: translate('Profile'), state: 'myProfile',
  permission: hasSectionPermission(viewer, 'my-profile'),
  hidden: viewer.isVelmont, order_mobile: viewer.isVelmont ? 8 : 15, platform: MOBILE, icon: 'people-useroutline',
  mixpanel_event: clicked('Profile'),
})

const settings: Entry = (viewer) => ({
  id: 'settings-item', title: translate('Settings'), state: 'settings',
  permission: hasSectionPermission(viewer, 'my-profile'),
  select: [
    S.ABOUT, S.CLIENT_AUTHORIZATION, S.CLIENT_DATA_SHARING, S.LOCATION_DETAILS, S.PROVIDERS, S.ROUTE_PREVIEW,
    S.NOTIFICATION_SETTINGS, S.SECURITY, S.PROFILE, S.EDIT_PROFILE, S.MY_PROFILE,
  ],
  order: viewer.isVelmont ? 16 : 19, order_mobile: viewer.isVelmont ? 11 : 17, platform: BOTH, icon: 'settings',
  mixpanel_event: clicked('Settings'),
})

const achievements: Entry = (viewer) => {
  const { badge_permission, level_rank_permission } = viewer.permissions.reward_system_permission ?? {}
  return {
    id: 'rewards-item', title: translate('Achievements'), state: 'achievementsInRewardsSystem',
    permission: hasSectionPermission(viewer, 'journey') && !!(badge_permission || level_rank_permission),
    select: [S.ACHIEVEMENT_DETAILS, S.BADGE_DETAILS], order: 4, order_mobile: 18, platform: BOTH, icon: 'ribbon',
    mixpanel_event: 'Menu - Achievements',
  }
}

const patientPortal: Entry = (viewer) => ({
  id: 'settings-item-patient', title: translate('Go to [[appName]] Patient Portal', { appName: viewer.appName }),
  state: 'patientPortal', link: viewer.client.base_client_url,
  permission: hasSectionPermission(viewer, 'patientPortal'),
  order: viewer.isVelmont ? 19 : 18, order_mobile: viewer.isVelmont ? 14 : 22, platform: BOTH,
  icon: 'arrows-external-link', mixpanel_event: 'Dashboard - Dashboard - Clicked Go to Patient Portal',
})

/** Only for Velmont's members and for helpers. */
const appointments: Entry = (viewer) => ({
  id: 'appointments-list-subitem', title: viewer.isVelmont ? translate('Visits') : translate('Appointments'),
  state: 'appointmentsList', select: APPOINTMENT_LISTS,
  permission: hasSectionPermission(viewer, 'scheduling') && (viewer.isVelmont || !reads(viewer, 'restrictedSection')),
  order: 8, order_mobile: viewer.isVelmont ? 0 : 5, platform: viewer.isVelmont ? MOBILE : BOTH, icon: 'time-calender',
  mixpanel_event: clicked(viewer.isVelmont ? 'Visits' : 'Appointments'),
})

/** Velmont's tiles. In the side menu these entries stand under "Find Care". */
const velmontTiles: Entry[] = [
  (viewer) => ({
    id: 'pharmacy-search-item', title: translate('Pharmacy Search'), state: 'pharmacies',
    permission: viewer.isVelmont && reads(viewer, 'pharmacies'),
    order_mobile: 2, platform: MOBILE, icon: 'pill', mixpanel_event: clicked('Pharmacy Search'),
  }),
  ({ hasMessaging, isVelmont }) => ({
    id: 'provider-messages', title: translate('Provider Messages'), state: 'providerMessages', permission: isVelmont,
    hidden: !hasMessaging, order_mobile: 4, platform: MOBILE, icon: 'communication-chatmain',
    mixpanel_event: clicked('Provider Messages'),
  }),
]

// Entries with the same `order` keep this sequence.
const entries: Entry[] = [
  marketplace, home, journey, kinfold, myHealth, providers, visits, medicines, claims, covid, calendar, counselor,
  programs, myBenefits, profile, navigator, settings, achievements, support, patientPortal, demoPrograms,
  appointments, ...velmontTiles,
]

/** The menu for organisations that have none of their own. */
export const getStaticMenuItems = (viewer: Viewer): MenuItem[] => entries.map((entry) => entry(viewer))
