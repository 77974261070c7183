/*
 * Maps the addresses for the member's profile, settings, legal updates and the kinfold screens.
 * One controller may stand behind several templates, as `ProfileCtrl` does for the profile,
 * notification and security screens, so a change there must suit all three. Most kinfold screens
 * belong to 'restrictedSection', but `kinfold_no_access` and `kinfold_switch`, which share a
 * template, name no section.
 */
import type { RouteState } from '@/core/routes'

/**
 * `kinfold_profile` and `kinfold_permission` share template and controller: the first takes an
 * integer `kinfoldID` from the path, the second describes an invitation through query parameters.
 * Their `draft` is in no address, so it is null unless the caller passes it, and a link can't
 * restore it. `kinfold` opens on the 'activity' tab when `tab` is missing, and `reloadOnSearch:
 * false` lets the query change without reloading the screen. In `kinfold_switch`, `redirectTo` is
 * a query parameter for the controller, not the route property of that name that makes a redirect.
 */
export const profile = [
  { name: 'profile', url: '/profile/?params&editProfile', template: 'profile', controller: 'ProfileCtrl' },
  { name: 'my_profile', url: '/my-profile/?params', template: 'myProfile', controller: 'MyProfileCtrl' },
  { name: 'edit_profile', url: '/profile/edit/?params', template: 'editProfile', controller: 'EditProfileCtrl' },
  {
    name: 'notification_settings', url: '/notifications/settings/?params&isAddNewSubMember',
    template: 'notificationSettings', controller: 'ProfileCtrl',
  },
  {
    name: 'security', url: '/security/?params&isAddNewSubMember&jumpToSectionId', template: 'privacySecurity',
    controller: 'ProfileCtrl',
  },
  {
    name: 'documents_update', url: '/documents-update/?params&effectiveDate&applicableNewPolicyTriggerId&screenId',
    template: 'legalDocumentsUpdate', controller: 'legalDocumentsUpdateCtrl',
  },
  {
    name: 'kinfold', url: '/kinfold/?params&tab&filter&acceptInviteToken', template: 'kinfoldActivityList',
    controller: 'kinfoldActivityListCtrl', params: { tab: 'activity' }, reloadOnSearch: false, kinfoldSection: 'restrictedSection',
  },
  {
    name: 'kinfold_no_access', url: '/kinfold/access/?params', template: 'kinfoldNoAccess',
    controller: 'KinfoldNoAccessCtrl',
  },
  {
    name: 'kinfold_profile', url: '/kinfold/profile/{kinfoldID:int}/?params&showPermissions',
    template: 'kinfoldProfile', controller: 'KinfoldProfileCtrl', params: { draft: null }, kinfoldSection: 'restrictedSection',
    wordsNotFound: true,
  },
  {
    name: 'kinfold_permission', url: '/kinfold/permissions/?params&inviteId&isChild&age&addingNewMember',
    template: 'kinfoldProfile', controller: 'KinfoldProfileCtrl', params: { draft: null }, kinfoldSection: 'restrictedSection',
    wordsNotFound: true,
  },
  {
    name: 'add_kinfold_member', url: '/kinfold/add/?params&inviteId&relationBeingAdded', template: 'addKinfoldMember',
    controller: 'addKinfoldMemberCtrl', params: { errorOccurred: null }, kinfoldSection: 'restrictedSection',
  },
  {
    name: 'add_parent_attestation', url: '/kinfold/add-attestation/?params&addingNewMember',
    template: 'addParentAttestation', controller: 'addParentAttestationCtrl', params: { draft: null }, reloadOnSearch: false,
    kinfoldSection: 'restrictedSection',
  },
  {
    name: 'kinfold_switch', url: '/kinfold-switch/{username}/?redirectTo', template: 'kinfoldNoAccess',
    controller: 'KfSwitchCtrl',
  },
  {
    name: 'kinfold_account_management', url: '/kinfold-account-management/?params&name&gender&uuid&email&photo',
    template: 'kinfoldAccountManagement', controller: 'AccountManagementCtrl', kinfoldSection: 'restrictedSection',
  },
  {
    name: 'minor_account_notification_confirmation',
    url: '/kinfold-account-management/notification-sent/?params&minorName', template: 'minorAccountNotificationConfirm',
    controller: 'MinorAccountNotificationConfirmCtrl',
  },
] as const satisfies readonly RouteState[]
