import { OV_CONSTANTS } from '../constants'
import { THEME_CONSTANTS } from '../edition'
import { Orvia } from '../orvia'
import type { ExternalCalendarService, MemberPermissions, MemberSettings } from './records'

/** Once for each answer. */
export function keepMemberSettings({ app_name, parent_company_name }: MemberSettings) {
  const { rootScope, services: { appStorage } } = Orvia
  rootScope.appName = app_name
  rootScope.parentCompanyName = parent_company_name

  // The banner shows until the member closes it.
  const shows = appStorage.get<boolean>(OV_CONSTANTS.showEmergencyBanner)
  if (shows === undefined) appStorage.set(OV_CONSTANTS.showEmergencyBanner, true)
  rootScope.showEmergencyBanner = shows ?? true
}

/** Runs for every caller, for screens may have changed the values since. */
export function applyMemberSettings(settings: MemberSettings) {
  const { client_info, member_info, member_permissions } = settings
  Object.assign(Orvia.rootScope, {
    primaryCareCall: client_info?.primary_care_call ?? null,
    myBenefitsSectionId: settings.my_benefits_section_id,
    allowedExternalCalendarServices: settings.allowed_external_calendar_services,
    journeyPermission: member_permissions?.journey_permission,
    kinfoldPermission: member_permissions?.kinfold_permission,
    memberPermissions: member_permissions,
  })
  Orvia.services.appStorage.set('my_health_journey_id', member_info?.health_journey_id, {
    expires: OV_CONSTANTS.numericConstants.SESSION_COOKIE_AGE, expirationUnit: 'seconds',
  })

  const [doctors] = OV_CONSTANTS.BOTTOM_TABS_LIST.DOCTORS_TAB
  const isVelmont = THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.THEME_NAME.VELMONT
  if (isVelmont && settings.symptom_checker_enabled === false && doctors) doctors.action_state = 'rezirire_landing'
}

declare module '../orvia' {
  interface RootScope {
    primaryCareCall?: string | null
    myBenefitsSectionId?: number
    allowedExternalCalendarServices?: ExternalCalendarService[]
    journeyPermission?: boolean
    kinfoldPermission?: boolean
    memberPermissions?: MemberPermissions
  }
}
