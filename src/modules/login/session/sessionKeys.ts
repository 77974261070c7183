import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { forgetWithMember } from '@/core/storage/forgetWithMember'

const { APP_STORAGE_KEYS, HIDDEN_CHALLENGE_KEY, LOCAL_STORAGE_KEYS, ONBOARDING_PROGRESS_KEY, PLAN_INACTIVITY_SHOWN } = OV_CONSTANTS

// The session itself, and what is of the person in front of the screen.
forgetWithMember({
  survivesSwitch: true,
  keys: [
    'auth_token', 'user_info', 'is_guest_session', 'isAdminImpersonation', 'is_demo_user', 'KF_DATA_EXCHANGE_SWITCH',
    // A parent goes on in the child's account, and comes back to the half-filled form.
    'consultancy_form_data', 'use_switched_data',
    'ssotoken', 'relationshipid', 'rating_modal_shown', 'bottom_tab_disabled',
    OV_CONSTANTS.showEmergencyBanner,
    // An unfinished registration
    'privacyStep', 'termsOfServiceForm',
  ],
  localKeys: [
    APP_STORAGE_KEYS.ORIGINAL_USER_EMAIL, LOCAL_STORAGE_KEYS.onboardingStepCompleted, ONBOARDING_PROGRESS_KEY,
    'hasStateSwitch', 'openDashboardMRCModal',
  ],
  forget() {
    const { services } = Orvia
    services.FHIRAuthService.removeToken()
    services.accountsService.getOrUpdateProfileData({})
    services.profileService.resetScraperLogin()
    services.dynamicSettingsService.clearClientFeaturesCache()
    services.dynamicSettingsService.clearClientConfigurationsCache()
    services.kinfoldService.resetKinfold()
    services.userInteractionService.clearInterationsList()
  },
})

// Of the member whose records are open.
forgetWithMember({
  keys: [
    'my_health_journey_id', 'family_selector_choices', 'show_reward_page_modal', 'set_reward_modal', 'claimBenefitPdfUrl',
    'payor_connected', 'anaphylaxisHistory', PLAN_INACTIVITY_SHOWN, 'loadingJourneys',
    // Answers that somebody began to give
    'quizFormData', 'diseaseFields',
  ],
  prefixes: ['questionnaire_form_data-'],
  localKeys: [
    HIDDEN_CHALLENGE_KEY, 'MYCHART_URL',
    'prescription_form_data', 'doctor_form_data', 'facility_edit_form_data', 'kinfoldInviteData',
  ],
  forget() {
    const { rootScope, services } = Orvia
    Object.assign(rootScope, {
      journeyPermission: false, memberPermissions: undefined, externalServiceIdDict: undefined, mychartAllowedDataTiles: undefined,
      currentUserRelation: undefined, npsEvents: undefined, hasCompletedChallenge: undefined, completedChallenges: undefined,
    })
    services.Divurodarez.emptyHttpCache()
    services.cacheService.clearCache()
    services.profileService.clearProfileCache()
    services.dynamicSettingsService.clearMemberDynamicSettingsCache()
    services.kinfoldService.removePermissions()
    services.commonUtils.deleteOrviavalues()
    // Provider forms hand values over through their states.
    for (const { data } of router.stateRegistry.get()) {
      if (data) for (const key of Object.keys(data)) if (key !== 'mode') data[key] = null
    }
  },
})
