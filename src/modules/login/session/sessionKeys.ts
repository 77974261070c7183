import { OV_CONSTANTS } from '@/core/constants'

/** Answers that somebody began to give. */
export const ANSWER_KEYS = [
  'clinicalFormData', 'docInfo', 'allergy', 'consultancy_form_data', 'quizFormData', 'diseaseFields',
]
/** The same in local storage. */
export const LOCAL_ANSWER_KEYS = [
  'prescription_form_data', 'doctor_form_data', 'facility_edit_form_data', 'kinfoldInviteData',
]

/** What the session store holds for one member: all of it goes at sign-out. */
export const SESSION_KEYS = [
  OV_CONSTANTS.showEmergencyBanner, 'auth_token', 'my_health_journey_id', 'user_info', 'is_guest_session',
  'family_selector_choices', 'show_reward_page_modal', 'set_reward_modal', 'rating_modal_shown', 'use_switched_data',
  'claimBenefitPdfUrl', 'source_count', 'payor_connected', 'KF_DATA_EXCHANGE_SWITCH', 'isAdminImpersonation',
  'anaphylaxisHistory', 'ssotoken', 'relationshipid', OV_CONSTANTS.PLAN_INACTIVITY_SHOWN, 'is_demo_user',
  'loadingJourneys', 'bottom_tab_disabled', ...ANSWER_KEYS,
  // An unfinished registration
  'privacyStep', 'termsOfServiceForm',
]

/** One key for each questionnaire. */
export const SESSION_KEY_PREFIXES = ['questionnaire_form_data-']

/** What outlives a reload in local storage, but not the session. */
export const MEMBER_KEYS = [
  OV_CONSTANTS.APP_STORAGE_KEYS.ORIGINAL_USER_EMAIL, 'hasStateSwitch', 'openDashboardMRCModal',
  'showRecentlyDisconnectedModal', OV_CONSTANTS.HIDDEN_CHALLENGE_KEY, OV_CONSTANTS.ONBOARDING_PROGRESS_KEY,
  ...LOCAL_ANSWER_KEYS, 'humanapiSessionToken', 'MYCHART_URL',
  OV_CONSTANTS.LOCAL_STORAGE_KEYS.onboardingStepCompleted,
]
