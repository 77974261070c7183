/*
 * Copies the server's answer about a member into `rootScope`, split by how often a value may be
 * written. Names and the emergency banner are set from a fresh answer, so that a cached one
 * doesn't undo later changes; permissions and switches are written again each time.
 */
import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'
import { belongTo } from '../storage/owners'
import type { ExternalCalendarService, MemberPermissions, MemberSettings } from './records'

belongTo('signedIn', OV_CONSTANTS.showEmergencyBanner)

/** Not called for cached settings. */
export function keepMemberSettings({ app_name, client_info, parent_company_name }: MemberSettings) {
  const { rootScope, services: { appStorage } } = Orvia
  rootScope.appName = app_name
  rootScope.parentCompanyName = parent_company_name
  // `||` lets an empty term fall back to the default too, where `??` would keep it.
  rootScope.kinfold_term = client_info?.kinfold_term || OV_CONSTANTS.DEFAULT_KINFOLD_TERM

  // The banner shows until the member closes it.
  const shows = appStorage.get<boolean>(OV_CONSTANTS.showEmergencyBanner)
  // A stored false isn't overwritten here, and `??` below lets it through.
  if (shows === undefined) appStorage.set(OV_CONSTANTS.showEmergencyBanner, true)
  rootScope.showEmergencyBanner = shows ?? true
}

/** Runs on every call, also for cached settings: screens may have changed the values since. */
export function applyMemberSettings(settings: MemberSettings) {
  const { client_info, member_info, member_permissions } = settings
  // Absent fields are written as well, so nothing of an earlier record stays behind.
  Object.assign(Orvia.rootScope, {
    primaryCareCall: client_info?.primary_care_call ?? null,
    myBenefitsSectionId: settings.my_benefits_section_id,
    allowedExternalCalendarServices: settings.allowed_external_calendar_services,
    journeyPermission: member_permissions?.journey_permission,
    kinfoldPermission: member_permissions?.kinfold_permission,
    memberPermissions: member_permissions,
    hasSymptomChecker: settings.symptom_checker_enabled !== false,
  })
  Orvia.services.appStorage.set('my_health_journey_id', member_info?.health_journey_id, {
    expires: OV_CONSTANTS.numericConstants.SESSION_COOKIE_AGE, expirationUnit: 'seconds',
  })
}

/**
 * Merges these fields into the `RootScope` of '../orvia' for the type checker; it creates nothing
 * at run time.
 */
declare module '../orvia' {
  interface RootScope {
    primaryCareCall?: string | null
    myBenefitsSectionId?: number
    allowedExternalCalendarServices?: ExternalCalendarService[]
    journeyPermission?: boolean
    kinfoldPermission?: boolean
    memberPermissions?: MemberPermissions
    hasSymptomChecker?: boolean
  }
}
