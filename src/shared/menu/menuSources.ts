import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS, isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { ClientConfigurations, ClientFeatures, MemberSettings } from '@/core/settings/records'
import { translate } from '@/core/texts/texts'
import { isDemo } from '../commonUtils/device/demo'
import { getCurrentLanguageCode } from '../commonUtils/language/getCurrentLanguageCode'
import { getClaimsAndFinancialsName } from '../commonUtils/member/getClaimsAndFinancialsName'
import type { Viewer } from './menuItem'

export interface VisibleProgram {
  program_name?: string
  program_title?: string
  /** Markup, with a placeholder for the program's end date. */
  program_description?: string
  program_dashboard_image?: string
  end_date?: string | null
  dashboard_title?: string
  /** Markup. */
  dashboard_description?: string
  /** Outside address. */
  link?: string
  internal_redirect_url?: string
  completed_challenges_count?: number
  total_challenges?: number
}
export interface DashboardApiDetails {
  dashboard_visible_programs?: VisibleProgram[]
  /** `headline` is markup. */
  featured_content?: { title?: string, headline?: string, dashboard_image?: string } | null
  /** Set when a connected patient portal had no records. */
  member_portal_info?: { portal_name?: string } | null
}

/** The answers that the menu is made of. One that failed is absent, and so is its part of the menu. */
export interface MenuSources {
  settings?: MemberSettings
  dashboard?: DashboardApiDetails
  features?: ClientFeatures
  configurations?: ClientConfigurations
  kinfoldTerm?: string
  profile?: MemberProfile
}

const { ACCESS_TALK_TO_DOCTOR_AGE_LIMIT, CLIENT_SLUGS } = OV_CONSTANTS
/** Organisations without the partner whose doctors members can call. */
const WITHOUT_PARTNER = [CLIENT_SLUGS.BROOKHALE_EMPLOYEE, CLIENT_SLUGS.DUNMORE, CLIENT_SLUGS.ORVIA]

/** Whether settings are missing on which whole parts of the menu depend. */
export const lacksSettings = ({ configurations, features, settings }: MenuSources) =>
  !settings || !configurations || features?.status !== undefined

const unlessFailed = <T>(read: Promise<T>) => read.catch(() => undefined)

export async function readMenuSources(services: Services): Promise<MenuSources> {
  const { dashboardService, dynamicSettingsService, kinfoldService, profileService } = services
  const [settings, dashboard, features, configurations, kinfoldTerm, profile] = await Promise.all([
    unlessFailed(dynamicSettingsService.memberDynamicSettings()),
    unlessFailed(dashboardService.getDashboardDetails(true)),
    dynamicSettingsService.clientFeatures(),
    unlessFailed(dynamicSettingsService.clientConfigurations()),
    unlessFailed(kinfoldService.getKinfoldTerm()),
    unlessFailed(profileService.getProfile()),
  ])
  return { settings, dashboard, features, configurations, kinfoldTerm, profile }
}

export function viewerOf(
  { settings, dashboard, features, kinfoldTerm, profile }: MenuSources, isDashboard: boolean,
): Viewer {
  const { rootScope, services: { $featureFlags, appStorage, kinfoldService, profileService } } = Orvia
  const client = settings?.client_info ?? {}
  // After a switch, `rootScope` keeps the last member's rights until the new ones arrive. `getPermissions` is empty until then.
  const { kinfoldSectionPermissions } = rootScope
  const rights: Viewer['rights'] = kinfoldService.getPermissions() && kinfoldSectionPermissions || {}
  return {
    rights, client, isDashboard, isDemo,
    permissions: settings?.member_permissions ?? {},
    isVelmont: isVelmont(),
    isBrookhale: THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.THEME_NAME.BROOKHALE,
    isGuest: !!rootScope.isGuestAccess,
    isSpanish: getCurrentLanguageCode() === OV_CONSTANTS.SPANISH_SHORT_CODE,
    isMobileView: rootScope.isMobileView,
    appName: rootScope.appName ?? '',
    kinfoldTerm: kinfoldTerm ?? OV_CONSTANTS.DEFAULT_KINFOLD_TERM,
    claimsPageName: getClaimsAndFinancialsName(features?.mychart?.enabled, client.type_of_client),
    virtualHealthTabName: client.virtual_health_launch_name || translate('Access Virtual Health'),
    // Until the profile has arrived, `rootScope` may hold the last member's tiles, so show none.
    portalTiles: profile && rootScope.showMyChartTiles && rootScope.mychartAllowedDataTiles || {},
    hasMessaging: !!THEME_CONSTANTS.SSO_URLS?.MESSAGING && !!client.base_client_url,
    hasWellnessPrograms: recordsOf(dashboard?.dashboard_visible_programs).length > 0,
    hasProgramResources: !!settings?.has_eligible_program_resources,
    hasCovidTracker: !!rights.immunization?.read && !features?.covid_vaccine_tracker?.disabled,
    hasPriceCompare: !!client.primary_care_call && !!profile?.plan_name,
    hasTalkToDoctor: (profile?.user?.age ?? 0) >= ACCESS_TALK_TO_DOCTOR_AGE_LIMIT
      && !WITHOUT_PARTNER.includes(profile?.client_slug ?? ''),
    hasMarketplace: profile?.client_slug === 'orvia_employees'
      && !!$featureFlags.fetchedFeatureFlags.marketplaceFrontdoor,
    hasProviderSearch: rootScope.useProviderSearchService,
    hasLiveChat: !rootScope.liveChatDisabled,
    myBenefitsSectionId: settings?.my_benefits_section_id,
    journeyId: appStorage.get<number>('my_health_journey_id'),
    planCount: profileService.memberProfile?.current_plans?.length ?? 0,
  }
}
