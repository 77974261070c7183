import { watch } from 'vue'
import { askBeforeClosing } from '../askToLeave'
import { OV_CONSTANTS } from '../constants/first'
import { configConstant } from '../environment'
import { fromWidth } from '../fromWidth'
import { installGuard } from '../guard'
import { installPageChanged } from '../guard/pageChanged'
import { keepFocus } from '../keepFocus'
import { keepTexts } from '../keepTexts'
import { Orvia } from '../orvia'
import type { ApiError } from '../rest/client'
import { installRestHandlers } from '../rest/handlers'
import { configurePlatformClient } from '../rest/platformClient'
import { showScreens } from '../screens'
import { tellCutOff } from '../sending/sending'
import { installCookieShim } from '../storage/cookieShim'
import { inBrowser } from '../storage/stored'
import { forgetLastSession } from '../storage/tab'
import { after } from '../timers'
import { keepPageInStep } from './page'
import { closeDialogsOnBrowserBack, closeLeftoverDialogsAtSignIn } from './dialogs'
import { startLanguage } from './language'
import { watchPhoneConnection, watchFailedChanges } from './connection'
import { setStartValues, settingsValues } from './rootValues'

const { rootScope, services } = Orvia

/** Until the first wait: everything that must be in force before the first screen. */
async function prepare() {
  const { accountsService, commonUtils, deviceService } = services
  rootScope.IS_MOBILE = deviceService.isMobileApp
  forgetLastSession()
  setStartValues()
  if (!rootScope.IS_MOBILE || !configConstant.IS_MOBILE) moveToPortalHost()

  await startLanguage()
  keepPageInStep()
  configurePlatformClient()
  services.throttle.start()
  installRestHandlers()
  services.errorReporting.watchMember()

  watchPhoneConnection()
  watchFailedChanges()
  closeDialogsOnBrowserBack()
  askBeforeClosing()
  closeLeftoverDialogsAtSignIn()
  installGuard()
  installPageChanged()
  showScreens()
  tellCutOff()
  keepFocus()
  keepTexts()
  // The phone app starts signed out, whatever was left behind.
  if (configConstant.IS_MOBILE) accountsService.logout(true)

  const measure = () => { services.orviaValues.isMobileView = rootScope.isMobileView = commonUtils.isMobileView() }
  measure()
  const adapt = () => {
    // The sheets are counted by then, and what grew longer would be cut off.
    if (matchMedia('print').matches) return
    const wasMobile = rootScope.isMobileView
    measure()
    // The side menu belongs to the width for which it was opened.
    if (wasMobile && !rootScope.isMobileView) rootScope.toggle = false
  }
  window.addEventListener('resize', adapt)
  // Another text size changes the layout without one.
  fromWidth(OV_CONSTANTS.MOBILE_WIDTH).addEventListener('change', adapt)
  inBrowser(OV_CONSTANTS.logging.localStorageName).remove()
}

/** A browser on the member site's host belongs on the portal's. */
function moveToPortalHost() {
  if (location.host === OV_CONSTANTS.mobileDomain) {
    location.replace(location.href.replace(OV_CONSTANTS.mobileDomain, OV_CONSTANTS.desktopDomain))
  }
}

function onPhone(run: () => void) {
  if (services.deviceService.isMobileApp) void services.deviceService.ready.then(run)
}
const onceReady = (run: () => void) => services.deviceService.isMobileApp ? onPhone(run) : run()

async function loadProviderSearchConfig() {
  const { data } = await services.providerSearchService.getConfig()
  // The flag may differ from member to member.
  rootScope.useProviderSearchService = !!data
  rootScope.providerSearchConfig = data ?? {}
}

/** What may arrive after the first screen. */
async function complete() {
  const { $featureFlags, $mixPanel, dynamicSettingsService, profileService, statusBarService } = services
  // The boot loader has asked for them already, and the flag service may take longer.
  Orvia.listen('anonymousSettingAPIResponse', () => {
    const settings = dynamicSettingsService.anonymousData!
    Object.assign(rootScope, settingsValues(settings))
    if (settings.enable_mixpanel === false) $mixPanel.disable()
    $mixPanel.addSuperProperties({ app: settings.app_name })
    $mixPanel.registerBasicSuperProperties()
  })

  await $featureFlags.init().catch((error: unknown) => services.commonUtils.captureException(error))
  onPhone(() => { profileService.checkAppStatus().catch(() => {}) })

  if ($featureFlags.fetchedFeatureFlags.useProviderSearchService) await loadProviderSearchConfig()
  Orvia.listen('flag:useProviderSearchService', () => { void loadProviderSearchConfig() })

  const isBusy = await dynamicSettingsService.anonymousDynamicSettings().then(
    () => false, ({ status }: ApiError) => services.commonUtils.getExpectedExceptionStatusCodes().includes(status))
  // Whoever came as a guest waits for this switch. One that nobody can read is off, and a busy platform isn't asked again.
  if (!$featureFlags.areFeatureFlagsInitialized()) rootScope.guestRouteEnabled = false
  else if (isBusy) rootScope.guestRouteEnabled = $featureFlags.fetch('guestRouteEnabled') === true

  statusBarService.setColor()
  if (!rootScope.IS_MOBILE) {
    const stop = watch(() => rootScope.appName && rootScope.showMobileAppBanner, (shows) => {
      if (!shows) return
      statusBarService.showSmartBanner()
      after(0, () => stop())
    }, { immediate: true })
  }
}

/** Runs once, when the page has loaded. */
export async function startApplication() {
  await prepare()
  onPhone(() => {
    rootScope.IS_ANDROID = services.deviceService.platformId === 'android'
    if (rootScope.isApplePlatform) installCookieShim()
  })
  onceReady(() => {
    services.monitoring.start()
    services.appLoading.waiting()
  })
  void complete()
}
