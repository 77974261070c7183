import type { Services } from '@/core/orvia'
import { openAddress } from '@/core/native/openAddress'
import type { VirtualHealthProgram } from '@/core/settings/records'
import { after } from '@/core/timers'

const STORE_DELAY = 1000
const SCRIPTS = /^(javascript|data|vbscript|blob)$/i
/** Apps have URL schemes of their own, so allow all but those that run scripts. */
const isAppAddress = (address?: string): address is string => {
  const [, scheme] = /^([^/?#]*?):/.exec(address?.replace(/[\u0000-\u0020]/g, '') ?? '') ?? []
  return !!scheme && !SCRIPTS.test(scheme)
}

/** Opens the partner's app, or its page in the store if the app is missing. On a computer, opens the partner's web page. */
export async function openPartnerApp({ commonUtils, deviceService }: Services, program: VirtualHealthProgram) {
  const { account_url, android_package_name, android_url_scheme, app_store_link, ios_url_scheme } = program
  const market = `market://details?id=${android_package_name}`
  if (deviceService.isMobileApp) {
    const { appLauncher } = await deviceService.ready
    const isAndroid = deviceService.platformId === 'android'
    const app = isAndroid ? { packageName: android_package_name, uri: android_url_scheme } : { uri: ios_url_scheme }
    const store = { uri: isAndroid ? market : app_store_link }
    const isInstalled = await appLauncher.canLaunch(app).catch(() => false)
    return appLauncher.launch({ ...isInstalled ? app : store, ...isAndroid && { flags: ['FLAG_ACTIVITY_NEW_TASK'] } })
      .catch(() => { openAddress(account_url) })
  }
  const isAndroid = /android|linux/i.test(navigator.userAgent)
  const isApple = /iphone|ipod|ipad/i.test(navigator.userAgent)
  const [app, store] = isAndroid ? [android_url_scheme, android_package_name && market] : isApple ? [ios_url_scheme, app_store_link] : []
  if (!commonUtils.isMobileOrTabletDevice() || !isAppAddress(app)) return void openAddress(account_url)
  // Without the app, Android browsers replace the page by an error, so use a new tab.
  const view = isAndroid && window.open('', '_blank') || window
  view.location.href = app
  const stop = after(STORE_DELAY, () => { if (isAppAddress(store)) view.location.href = store })
  // The app hides this page once it has opened. A new tab hides it even without the app, so don't listen then.
  if (view === window) document.addEventListener('visibilitychange', stop, { once: true })
}
