import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import type { InAppBrowser } from '@/core/native/bridge'
import type { Services } from '@/core/orvia'
import type { whileHere } from '@/core/whileHere'
import { postForm } from './postForm'

const { APIUrls: { endpoints }, LIFEWORKS: { ANDROID_URL, IOS_URL, PACKAGE, URLSCHEME } } = OV_CONSTANTS
const BLANK_PAGE = new URL('blank.html', document.baseURI).href
/** Delay of a second try, as the first may come before the page can run scripts. */
const PATIENCE = 2500
/** Time limit of the sign-in: its page is hidden, so nobody would see it fail. */
const LONGEST_WAIT = 30_000

/**
 * Signs the member in at the partner in a hidden browser, then opens the partner's app. Returns the
 * browser, which has to close with the screen. If the app isn't installed, opens its store instead.
 */
export async function openLifeWorksApp(services: Services, here: ReturnType<typeof whileHere>, onDone: () => void): Promise<InAppBrowser | undefined> {
  const { appStorage, commonUtils, deviceService, inAppBrowserService } = services
  const { appLauncher } = await deviceService.ready
  const isAndroid = deviceService.platformId === 'android'
  const isInstalled = await here(appLauncher.canLaunch({ uri: URLSCHEME, ...isAndroid && { packageName: PACKAGE } }).catch(() => false))
  if (!isInstalled) {
    inAppBrowserService.openInAppWindow(isAndroid ? ANDROID_URL : IOS_URL, '_system', undefined, undefined, false, true)
    onDone()
    return
  }

  const fields = { token: appStorage.get<string>('auth_token') }
  const code = `(${postForm.toString()})(${JSON.stringify(configConstant.BASE_API_URL + endpoints.lifeworks)}, ${JSON.stringify(fields)})`
  const browser = inAppBrowserService.openInAppWindow(isAndroid ? BLANK_PAGE : '', '_blank', 'hidden=yes', undefined, false, true)!

  function signIn() {
    const again = setTimeout(() => { void browser.executeScript({ code }) }, PATIENCE)
    void browser.executeScript({ code }).then(() => clearTimeout(again))
  }
  function atBlankPage({ url }: { url: string }) {
    if (url !== BLANK_PAGE) return
    browser.removeEventListener('loadstop', atBlankPage)
    signIn()
  }
  if (isAndroid) browser.addEventListener('loadstop', atBlankPage)
  else signIn()

  const giveUp = setTimeout(() => {
    browser.close()
    onDone()
    commonUtils.openErrorModal(false, true)
  }, LONGEST_WAIT)
  browser.addEventListener('exit', () => clearTimeout(giveUp))
  browser.addEventListener('loadstart', ({ url }) => {
    const prefix = configConstant.LIFEWORKS_RETURN_URL
    if (!url.startsWith(prefix)) return
    const uri = `${URLSCHEME}${isAndroid ? 'auth/' : 'auth?token='}${url.slice(prefix.length)}`
    void appLauncher.launch({ uri, ...isAndroid && { flags: ['FLAG_ACTIVITY_NEW_TASK'] } }).catch(() => {})
    browser.show()
    browser.close()
    onDone()
  })
  return browser
}
