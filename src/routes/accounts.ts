import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import type { RouteState } from '@/core/routes'
import { legalPage, readOnce } from './first'
import { forward, toEmailUpdateSignIn } from './forward'

/** The address of an advertising campaign, which only Brookhale runs. Other editions show sign-in. */
const campaign: Pick<RouteState, 'template' | 'controller' | 'redirectTo'> =
  THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.THEME_NAME.BROOKHALE
    ? { template: 'login', controller: 'FacebookLoginCtrl' } : { redirectTo: forward('login') }

/** The overview is a dialog, so its address opens it over sign-in. */
function openOverview() {
  Orvia.services.loginFactory.openOverview()
  return { state: 'login' }
}

export const accounts = [
  {
    name: 'fblogin', url: '/fbcpg101a/?next&loginData&typeOfModal&uid&token&params', params: readOnce, ...campaign,
  },
  { name: 'jwt_login', url: '/login/jwt/{token}/?next', template: 'jwtLogin', controller: 'LoginCtrl' },
  {
    name: 'two_step_login', url: '/login/{uid}/{token}/?next&params&authType&sessionIndex', template: 'twoStepLogin',
    controller: 'TwoStepLoginCtrl', params: { rememberMe: null, setupTouchId: null },
  },
  { name: 'home', url: '/home/?params', redirectTo: forward('login') },
  { name: 'guest', url: '/guest/?next&facilityId', template: 'guest', controller: 'GuestCtrl' },
  { name: 'application_overview', url: '/application-overview/', redirectTo: openOverview },
  {
    name: 'verify_id', url: '/register/verify-id/?next&next_param&params&isSSOFlow&isKnown&currentlang', template: 'register',
    controller: 'RegisterCtrl',
  },
  {
    name: 'complete_registration', url: '/onboarding-complete/?next&params', template: 'registrationComplete',
    controller: 'RegistrationCompleteCtrl',
    params: { registration_errors: null, loginData: null, rememberMe: null, setupTouchId: null },
  },
  { name: 'reset_password', url: '/reset/{uid}/{token}/', template: 'resetPassword', controller: 'ResetPasswordCtrl' },
  {
    name: 'verify_account', url: '/verify/{uid}/{token}/', template: 'verifyDeleteAccount',
    controller: 'verifyAccountCtrl',
  },
  {
    name: 'delete_account', url: '/delete/{uid}/{token}/', template: 'verifyDeleteAccount',
    controller: 'deleteAccountCtrl',
  },
  {
    name: 'minor_account_access', url: '/minor-access/{uid}/{token}/{page:[a-z-]+}/', template: 'minorAccountAccess',
    controller: 'minorAccountAccessCtrl',
  },
  { name: 'email_update_verify', url: '/update/email/{uid}/{token}/?params', redirectTo: toEmailUpdateSignIn },
  {
    name: 'email_unclaimed', url: '/email-unclaimed/', template: 'emailUnclaimed', controller: 'emailUnclaimedCtrl',
    params: { email: null },
  },
  {
    name: 'registered_on_client', url: '/already-registered/?params', template: 'alreadyRegistered',
    controller: 'alreadyRegisteredCtrl', params: { loginData: null },
  },
  {
    name: 'plan_unapproved', url: '/plan-unapproved/?params&planInactive', template: 'denyPendraRegistered',
    controller: 'showMessageCtrl',
  },
  {
    name: 'registration_success', url: '/registration-success/?params', template: 'denyPendraRegistered',
    controller: 'showMessageCtrl',
  },
  {
    name: 'client_authorization', url: '/client-authorization/?params&{showDataSharing:bool}&{showMyChartConnect:bool}',
    template: 'authorization', controller: 'AuthorizationCtrl', kinfoldSection: 'doctors', permission: 'all',
  },
  {
    name: 'client_data_sharing', url: '/client-data-sharing/?params&{showMyChartConnect:bool}', template: 'dataSharing',
    controller: 'DataSharingCtrl', kinfoldSection: 'dataSharing', permission: 'all',
  },
  legalPage('terms_conditions_velmont_old', 'terms-conditions/old', 1, { version: 'old' }),
  legalPage('privacy_policy_velmont_old', 'privacy-policy/old', 2, { version: 'old' }),
  legalPage('cookies_policy_velmont_old', 'cookies-policy/old', 3, { version: 'old' }),
  legalPage('terms_conditions_brookhale_old', 'terms-conditions/old', 1, { version: 'old' }),
  legalPage('privacy_policy_brookhale_old', 'privacy-policy/old', 2, { version: 'old' }),
  ...(['en', 'es'] as const).flatMap((language) => [
    legalPage(`terms_conditions_${language}_2021` as const, `terms-conditions/${language}/2021`, 1, { language }),
    legalPage(`privacy_policy_${language}_2021` as const, `privacy-policy/${language}/2021`, 2, { language }),
    legalPage(`terms_conditions_${language}_2020` as const, `terms-conditions/${language}/2020`, 1, { language, version: 'old' }),
    legalPage(`privacy_policy_${language}_2020` as const, `privacy-policy/${language}/2020`, 2, { language, version: 'old' }),
  ]),
  {
    name: 'about', url: '/about/?params', template: 'about', controller: 'AboutCtrl', pageName: 'Settings', sectionName: 'About',
  },
] as const satisfies readonly RouteState[]
