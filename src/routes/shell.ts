/*
 * Declares general pages around the main sections: notifications, to-dos, the error page, link
 * redirection and placeholders. Several names share the 'construction' template and have no
 * controller, so they differ only in name and address.
 */
import type { RouteState } from '@/core/routes'

export const shell = [
  {
    name: 'notifications', url: '/notifications/', template: 'notificationTemplate', controller: 'NotificationsCtrl',
    kinfoldSection: 'notification', pageName: 'Notifications', sectionName: 'Notifications',
  },
  {
    name: 'todo_page', url: '/todos/?params&{completed:bool}&{showExplainerModal:bool}', template: 'todoPage',
    controller: 'DashboardTodoListCtrl', reloadOnSearch: false, pageName: 'To Do List', sectionName: 'To Do\'s',
  },
  {
    name: 'feature_detail', url: '/feature-detail/?params', template: 'featuredEventTemplate',
    controller: 'DashboardFeatureContentCtrl',
  },
  {
    name: 'notification_preferences', url: '/member-questionnaire/questionnaire/notification-preference/detail/?params',
    template: 'notificationPreferences', controller: 'notificationPreferencesCtrl',
    kinfoldSection: 'notification', permission: 'all',
  },
  { name: 'page_not_found', url: '/page-not-found/', template: 'errorHandlingPage', controller: 'pageNotFoundCtrl' },
  { name: 'link_redirect', url: '/link-redirect/?endpoint', template: 'loader', controller: 'LinkRedirectCtrl' },
  { name: 'construction', url: '/construction/?params&viewName&subItem', template: 'construction' },
  { name: 'referral', url: '/referral/?params', template: 'construction' },
  { name: 'marketplace', url: '/marketplace/?params', template: 'construction' },
] as const satisfies readonly RouteState[]
