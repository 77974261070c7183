import { Orvia } from '../orvia'
import { belongTo } from '../storage/owners'
import { THROTTLE_WINDOW } from '../throttle/throttle'
import type { AnonymousSettings, AppUrls, QuestionnaireConstants, ThrottleModalSettings } from './records'

const NO_ANSWER = [-1, 0]
belongTo('device', 'throttleSettings', 'timeOfSavingThrottleSettings', 'liveChatDisabled', 'timeOfLiveChatDisabled')

const reported = new Set<string>()

/** Whether the experiment is on for this guest, or null until the flags have loaded. Reported to analytics once. */
function guestFlag(name: 'guestAccessToTop' | 'guestRouteEnabled') {
  const { $featureFlags, mixPanelService } = Orvia.services
  if (!$featureFlags.areFeatureFlagsInitialized()) return null
  const value = $featureFlags.fetch(name)
  if (!reported.has(name)) {
    reported.add(name)
    mixPanelService.trackEvent('$experiment_started', { 'Experiment name': name, 'Variant name': String(value) })
  }
  return value === true
}

/** Settings that screens and templates read from `rootScope`. */
const rootValues = (settings: AnonymousSettings) => ({
  APP_URLS: settings.app_urls,
  supportEmail: settings.support_email || Orvia.rootScope.supportEmail,
  QUESTIONNAIRE_CONSTANTS: settings.questionnaire_constants,
  rewardTimeLinePageSize: settings.reward_timeline_page_size,
  isGuestAccessAllowed: settings.guest_access_enabled,
  disableRecaptcha: settings.disable_recaptcha,
  guestDashboardSetting: settings.guest_menu_config,
  guestAppPermissions: settings.guest_access_permissions,
  newTOSEffectiveDate: settings.new_tos_policy_effective_date,
  newTOSPublishedDate: settings.new_tos_policy_published_date,
})

function applyThrottleSettings(settings: ThrottleModalSettings) {
  const { rootScope, services: { appStorage, throttle } } = Orvia
  const codes = settings.expected_exception_status_codes ??= [502, 503, 504]
  if (!NO_ANSWER.some((code) => codes.includes(code))) codes.push(...NO_ANSWER)
  rootScope.failure_threshold = settings.failure_threshold ||= 3
  rootScope.recovery_timeout = settings.recovery_timeout ||= 60
  rootScope.throttle_feature_flag = settings.throttle_feature_flag
  rootScope.expected_exception_status_codes = codes

  if (!settings.throttle_feature_flag) return throttle.forgetServerBusyCount()
  const savedAt = appStorage.get('timeOfSavingThrottleSettings', 0)
  if (appStorage.get('throttleSettings') && Date.now() < savedAt + THROTTLE_WINDOW) return
  appStorage.set('throttleSettings', settings)
  appStorage.set('timeOfSavingThrottleSettings', Date.now())
}

/** Runs on every call, also for cached settings: screens may have changed the values since. */
export function applyAnonymousSettings(settings: AnonymousSettings) {
  const { appStorage } = Orvia.services
  Object.assign(Orvia.rootScope, rootValues(settings))
  appStorage.set('liveChatDisabled', settings.live_chat_disabled)
  appStorage.set('timeOfLiveChatDisabled', Date.now())
  if (settings.throttle_modal_settings) applyThrottleSettings(settings.throttle_modal_settings)
  Orvia.broadcast('anonymousSettingAPIResponse', settings.throttle_modal_settings)
  // Evaluate the guest flags last: they send analytics events, and the settings say where to.
  const guestFlags = { guestAccessToTop: guestFlag('guestAccessToTop'), guestRouteEnabled: guestFlag('guestRouteEnabled') }
  Object.assign(Orvia.rootScope, guestFlags)
}

/** Removes stored thresholds that are too old to fit the server's load today. */
export function forgetOldThrottleSettings() {
  const { appStorage } = Orvia.services
  if (!appStorage.get('throttleSettings')) return
  if (Date.now() <= appStorage.get('timeOfSavingThrottleSettings', 0) + THROTTLE_WINDOW) return
  appStorage.remove('throttleSettings')
  appStorage.remove('timeOfSavingThrottleSettings')
}

declare module '../orvia' {
  interface RootScope {
    appName?: string
    parentCompanyName?: string
    APP_URLS?: AppUrls
    supportEmail?: string
    QUESTIONNAIRE_CONSTANTS?: QuestionnaireConstants
    rewardTimeLinePageSize?: number
    kinfold_term?: string
    isGuestAccessAllowed?: boolean
    /** Null until the feature flags have loaded. */
    guestAccessToTop?: boolean | null
    guestRouteEnabled?: boolean | null
    disableRecaptcha?: boolean
    guestDashboardSetting?: AnonymousSettings['guest_menu_config']
    guestAppPermissions?: Record<string, boolean>
    liveChatDisabled?: boolean
    newTOSEffectiveDate?: string
    newTOSPublishedDate?: string
  }
}
