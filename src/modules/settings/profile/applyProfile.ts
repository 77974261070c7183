/*
 * Spreads a loaded profile over the state that the app shares: the stored `user_info`,
 * `rootScope`, `orviaValues` and the original user's e-mail address. The new user record starts
 * from the stored one, so other fields survive, and is stored last, after the marks for accepted
 * terms have been added to it.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import type { ExternalService } from './memberProfile'

/** Copies parts of a loaded profile to where the whole app reads them. */
export function applyProfile(profile: MemberProfile) {
  const { rootScope, services: { appStorage, emailStoreService, orviaValues } } = Orvia
  const stored = appStorage.get<UserInfo>('user_info')
  const { plan_name, primary_care_call, state, teladoc_page_redirect } = profile
  // Values from the profile replace the stored ones even when they are undefined; a missing
  // `pco_number` becomes null.
  const user: UserInfo = {
    ...stored, date_of_birth: profile.user?.date_of_birth, plan_name, primary_care_call, state, teladoc_page_redirect,
    pco_number: profile.pco_number ?? null,
  }
  const portal = profile.external_service_ids?.[OV_CONSTANTS.MYCHART]

  appStorage.set('payor_connected', profile.has_member_plan)
  rootScope.showMedicalSourceButtons = !!profile.is_admin_impersonation && (!!user.is_original_user || !user.email)
  rootScope.companyName = profile.client_company_name
  rootScope.clientSlug = profile.client_slug
  orviaValues.isCorwenCompany = profile.client_slug === OV_CONSTANTS.CLIENT_SLUGS.CORWEN
  rootScope.externalServiceIdDict = profile.external_service_ids ?? undefined

  // Copies whether the terms are accepted.
  // That they aren't counts only on the member's own account.
  const follow = (mark: 'accepted_terms' | 'accepted_client_terms') => {
    // True is copied on every account and undefined on none. False on a relative's account leaves
    // the stored mark as it was.
    if (profile[mark] || (stored?.is_original_user && profile[mark] === false)) user[mark] = profile[mark]
  }
  follow('accepted_terms')
  if (THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.THEME_NAME.LARKFIELD) follow('accepted_client_terms')

  if (stored?.is_original_user && user.email) void emailStoreService.setOriginalUserEmail(user.email)
  // On a relative's account the tiles need a `relationship_id` from the portal; on the member's
  // own they show without one.
  rootScope.showMyChartTiles = !!stored?.is_original_user || !!portal?.relationship_id
  rootScope.mychartAllowedDataTiles = portal?.accessible_tiles ?? {}
  appStorage.set('user_info', user)
}

declare module '@/core/orvia' {
  interface RootScope {
    companyName?: string
    clientSlug?: string
    externalServiceIdDict?: Record<string, ExternalService>
    showMyChartTiles?: boolean
    mychartAllowedDataTiles?: Record<string, boolean>
    showMedicalSourceButtons?: boolean
  }
}
