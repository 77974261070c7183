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
    // While printing keep the layout: the pages are already counted, so longer content would be cut off.
    if (matchMedia('print').matches) return
    const wasMobile = rootScope.isMobileView
    measure()
    // The side menu was opened for the narrow layout, so close it.
    if (wasMobile && !rootScope.isMobileView) rootScope.toggle = false
  }
  window.addEventListener('resize', adapt)
  // A new text size changes the layout without a `resize` event.
  fromWidth(OV_CONSTANTS.MOBILE_WIDTH).addEventListener('change', adapt)
  inBrowser(OV_CONSTANTS.logging.localStorageName).remove()
}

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
  // Also set it to false: the flag may have been on for the last member.
  rootScope.useProviderSearchService = !!data
  rootScope.providerSearchConfig = data ?? {}
}

/** Loads what may arrive after the first screen. */
async function complete() {
  const { $featureFlags, $mixPanel, dynamicSettingsService, profileService, statusBarService } = services
  // Listen before waiting for the flag service: the settings are on their way already.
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
  // Guests wait for `guestRouteEnabled`, which comes with the settings. If the flag service failed,
  // it is off. After an overload or lost connection no settings come, so read the flag here.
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
