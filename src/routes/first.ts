import type { RouteState } from '@/core/routes'

/** Sign-in reads these parameters once and removes them from the address. As they are `dynamic`, that doesn't reload the screen. */
const once = { dynamic: true }
export const readOnce = { loginData: once, typeOfModal: once, uid: once, token: once }

/** A legal document of the edition, in its newest version and the member's language unless `shown` names others. */
export const legalPage = <const Name extends string>(
  name: Name, path: string, documentType: number, shown: { language?: string, version?: 'old' } = {},
) => ({
  name, url: `/${path}/?params&allowBack&scrollToTarget`, template: 'termsConditions', controller: 'legalDocCtrl',
  params: { documentType, ...shown },
}) as const

/**
 * Routes registered before the first screen: sign-in and its links, where the guard leads,
 * and the pages for failures. Registering takes time, so all others come with their areas.
 */
export const firstRoutes = [
  {
    name: 'login', url: '/?next&loginData&typeOfModal&uid&token&params', template: 'login', controller: 'LoginCtrl',
    // A tapped notification changes `next` and `params` while the member signs in, which must not clear the form.
    params: { ...readOnce, next: once, params: once },
  },
  { name: 'forgot_password', url: '/forgot-password/', template: 'forgotPassword', controller: 'ForgotPasswordCtrl' },
  {
    name: 'onboarding',
    url: '/register/?next&next_param&params&registrationPageId&showAccessCodePage&showPrivacyPage&first_name&gender&last_name&date_of_birth&email&phone&address_1&address_2&city&zipcode&state&userData&isSSOFlow&isKnown&currentlang',
    template: 'register', controller: 'RegisterCtrl', params: { identity: once, userData: once },
  },
  {
    name: 'introduction', url: '/introduction/?next&params&isMyChartEnabled', template: 'introduction',
    controller: 'IntroductionCtrl',
  },
  {
    name: 'onboarding_todo_list', url: '/onboarding/todo-list/?next&params', template: 'onboardingTodoList',
    controller: 'OnboardingTodoListCtrl',
  },
  {
    name: 'dashboard',
    url: '/dashboard/?params&openDemoModal&openInvitesModal&registrationComplete&onboardingCompleted&showMembershipForm',
    template: 'dashboardMenu', controller: 'DashboardRedesignCtrl', reloadOnSearch: false,
    pageName: 'Dashboard', sectionName: 'Dashboard',
  },
  legalPage('terms_conditions', 'terms-conditions', 1),
  legalPage('privacy_policy', 'privacy-policy', 2),
  legalPage('cookies_policy', 'cookies-policy', 3),
  {
    name: 'high_volume_requests_error', url: '/high-volume-requests/?params', template: 'highVolumeRequestsErrorPage',
    controller: 'HighVolumeErrorCtrl',
  },
  {
    name: 'no_connection', url: '/no-connection/?params', template: 'noConnection', controller: 'NoConnectionErrorCtrl',
  },
  { name: 'server_error', url: '/server-error/', template: 'errorHandlingPage', controller: 'pageNotFoundCtrl' },
] as const satisfies readonly RouteState[]
