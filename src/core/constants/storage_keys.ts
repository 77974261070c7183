/**
 * Fixes the strings under which values are kept in the browser or on the device, so that writers
 * and readers agree. Property name and string can differ, as with `KF_MEMBERS` and
 * 'kinfold_members'. After a change of a string, what a device holds under the old one is no
 * longer found.
 */
export const storageKeys = {
  APP_STORAGE_KEYS: {
    KF_MEMBERS: 'kinfold_members',
    ORIGINAL_USER_EMAIL: 'original_user_email',
    REGISTRATION_DATA: 'registration_data',
  },
  LOCAL_STORAGE_KEYS: {
    MYCHART_CONNECT_REDIRECT_URL: 'MYCHART_CONNECT_REDIRECT_URL',
    cookieAccepted: 'cookie_accepted',
    onboardingStepCompleted: 'onboarding_step_completed',
  },
  REDIRECT_URL_KEY: 'redirect_url',
  SAVE_USER_ID_KEY: 'saved_user_id',
  SAVE_USER_ID_EXPIRY_KEY: 'saved_user_id_expiry',
  SECURE_STORAGE_NAMESPACE_NAME: 'orvia_secure_storage',
  SECURE_STORAGE_KEYS: { TOUCH_USERNAME: 'touch_username', TOUCH_UUID: 'touch_uuid' },
  HEALTHKIT_PERMISSION_IDS: 'healthkit_permission_ids',
  HISTORICAL_HEALTHKIT_PERMISSION_IDS: 'historical_healthkit_permission_ids',
  HIDDEN_CHALLENGE_KEY: 'hidden_challenges',
  ONBOARDING_PROGRESS_KEY: 'onboarding_progress',
  PLAN_INACTIVITY_SHOWN: 'plan_inactivity_shown',
  KF_DUPLICATE_ALERT_SHOWN_TEXT: 'Kinfold - Duplicate Alert',
  SHOW_CHALLENGE_TOASTER_PARAM: 'showChallengeToaster',
}
