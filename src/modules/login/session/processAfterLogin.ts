import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { fetchAreas } from '@/core/screens'
import { sameSession } from '@/core/storage/sameSession'
import { isLeftByAnother } from '@/core/storage/tab'
import { isExpected } from '@/shared/commonUtils/errors/expectedStatuses'
import type { LoginResponse } from '../loginResponse'
import { handleFailureResponse } from './biometricFailure'
import { openFirstScreen, redirectUser } from './firstScreen'
import { initMixPanelForUser } from './identify'
import { setCookies } from './startSession'

const { OPEN_BIRTHDAY_MODAL_TIMEOUT } = OV_CONSTANTS

/** Whether another member's session is still open here, also that of a helper acting for this member. */
function isSomebodyElse({ username }: LoginResponse) {
  const { appStorage, Divurodarez } = Orvia.services
  const last = appStorage.get<UserInfo>('user_info')
  return !!last && !!Divurodarez.headers.authorization && (last.uuid !== username || last.is_original_user === false)
}

/** Starts a session from the answer of any sign-in, and opens its first screen. */
export async function processAfterLogin(
  answer: LoginResponse, nextState?: string | null, nextParams?: RouteParams | string | null, rememberMe = false,
  isAccountSwitch = false, setupTouchId = false,
): Promise<void> {
  const { services } = Orvia
  if (!isAccountSwitch && isSomebodyElse(answer)) services.accountsService.makeWay('hand-over')
  // The insurer has just sent a code. The flag prevents another sign-in at its portal, which would void it.
  if (answer.insurance_portal_data?.tfa_status) services.profileService.setScraperFlag()
  if (!isAccountSwitch && isLeftByAnother(nextState, answer.username)) nextState = nextParams = undefined
  void services.crashlyticsService.setUserDetails(answer)

  setCookies(answer, rememberMe, isAccountSwitch)
  // The next screens may depend on the flags.
  services.$featureFlags.fetchFeatureFlags().catch(services.commonUtils.captureException)
  void keepBiometricsInStep(answer, rememberMe, setupTouchId)
  services.onboardingService.setCompletedOnboardingStep(answer.onboarding_step_completed)
  services.kinfoldService.resetKinfold()

  const wanted = typeof nextParams === 'string' ? services.commonUtils.decodeParams(nextParams) : nextParams
  const [onboardingState, onboardingParams] = services.commonUtils.getNextOnboardingStateConfig(nextState, wanted)
  const state = onboardingState ?? (nextState || 'dashboard')
  const params = { ...onboardingState ? onboardingParams : wanted }

  // Requested before the first screen, which then shares the answer.
  const profile = services.profileService.getProfile(false).catch(() => undefined)
  if (isAccountSwitch) void redirectUser(state, params, 'dashboard')
  else {
    void openFirstScreen(state, params, 'dashboard')
    initMixPanelForUser(
      answer.member_id, () => services.mixPanelService.trackEvent('Login', {}, false, 'Login Page', 'Login Page'),
      answer.is_demo)
    void services.deviceService.ready.then(() => services.pushNotificationService.registerUserDevice())
  }
  Orvia.broadcast('isLoggedIn', true)
  import('./experiments').then(({ reportExperiments }) => reportExperiments()).catch(services.commonUtils.captureException)
  await greet(answer, profile, isAccountSwitch)
}

/** Opens notices, such as that about duplicates in Kinfold, once the areas have loaded. */
async function greet(
  { insurance_portal_data }: LoginResponse, profile: Promise<MemberProfile | undefined>, isAccountSwitch: boolean,
) {
  const { services } = Orvia
  const isStillHere = sameSession()
  // If the areas can't be loaded, the change of screen fails and shows an error.
  const hasArrived = await fetchAreas().then(() => true, () => false)
  if (!hasArrived || !isStillHere()) return

  void services.insurancePayorsService.askForCode(insurance_portal_data)
  void services.kinfoldAlertFactory.checkAndShowKfDuplicateAlertModal()
  void profile.then((member) => {
    if (member) services.clinicalSummaryService.setSensitiveDataHiddenBannerFlag(!member.display_sensitive_data)
  })
  void checkPatientPortal()
  if (isAccountSwitch) return
  setTimeout(() => { if (isStillHere()) void services.kinfoldFactory.openBirthdayModal() }, OPEN_BIRTHDAY_MODAL_TIMEOUT)
}

/** Sets up the fingerprint if wanted. Otherwise, if "Save email" is on, removes another member's fingerprint. */
async function keepBiometricsInStep({ email }: LoginResponse, rememberMe: boolean, setupTouchId: boolean) {
  const { secureStorageService } = Orvia.services
  if (setupTouchId) {
    if (email) await secureStorageService.setTouchSignUpCredentials(email).catch(handleFailureResponse)
  } else if (rememberMe) {
    const stored = await secureStorageService.getCredentials().catch(() => undefined)
    if (stored && stored.username !== email) await secureStorageService.removeCredentials(true).catch(() => {})
  }
}

async function checkPatientPortal() {
  const { dynamicSettingsService, myChartUtils, profileService } = Orvia.services
  const settings = await dynamicSettingsService.memberDynamicSettings().catch(() => undefined)
  if (!settings?.is_mychart_integration_enabled) return
  // An overload or a lost connection doesn't mean that the portal is disconnected.
  const isConnected = await profileService.myChartStatusCheck().then(() => true, isExpected)
  if (!isConnected) myChartUtils.openMyChartDisconnectModal()
  profileService.refreshProfileCache().catch(() => {})
}
