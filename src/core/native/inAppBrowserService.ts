import { OV_CONSTANTS } from '../constants'
import { THEME_CONSTANTS } from '../edition'
import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import type { InAppBrowser, NativeShell } from './bridge'
import { openAddress } from './openAddress'

const bar = THEME_CONSTANTS.STATUS_BAR_COLORS.default
const tint = OV_CONSTANTS.COLORS.INAPP_BROWSER_TINT_COLOR
const THEME = `toolbarcolor=${bar},toolbarposition=top,navigationbuttoncolor=${tint},closebuttoncolor=${tint}`

/** On the phone every outside page opens through this service, links in a new window too. */
export class InAppBrowserService {
  #shell?: NativeShell

  initialize(shell: NativeShell) {
    this.#shell = shell
    document.addEventListener('click', this.openBrowser)
    window.open = this.openInAppWindow as unknown as typeof window.open
  }

  /**
   * Opens the browser over the app, in the edition's colours. `useSafariView` true or null: the system's view, which reports
   * no events. `useRawInAppBrowser`: passes the arguments on unchanged, so that "_system" opens the phone's own browser.
   */
  openInAppWindow = (
    address: string | URL = '', target?: string, options?: string, _unused?: unknown,
    useSafariView: boolean | null = false, useRawInAppBrowser = false,
  ): InAppBrowser | undefined => {
    const { inAppBrowser, statusBar } = this.#shell!
    const url = this.checkPdf(String(address))
    if (useRawInAppBrowser) return inAppBrowser.open(url, target, options)
    if (useSafariView !== false) return void this.openSafariBrowser(url)

    const view = inAppBrowser.open(url, target, options ? `${options},${THEME}` : THEME)
    view.addEventListener('exit', () => { setTimeout(() => statusBar.styleLightContent(), 500) })
    return view
  }

  openSafariBrowser(url: string) {
    return this.#shell!.safariView.show({
      url, transition: 'slide', barColor: bar, toolbarColor: bar, tintColor: tint, controlTintColor: tint,
      showDefaultShareMenuItem: true,
    })
  }

  /** Opens an outside page that leads back to the app: the browser closes at the first address for which `leadsBack` is true. */
  openUntil(
    address: string, leadsBack: (address: string) => boolean, onReturn: (address: string) => void,
    options = 'location=no',
  ) {
    const view = this.openInAppWindow(address, '_blank', options)!
    const watch = ({ url }: { url: string }) => {
      if (!leadsBack(url)) return
      view.removeEventListener('loadstart', watch)
      view.close()
      onReturn(url)
    }
    view.addEventListener('loadstart', watch)
    // Signing up on the outside page may take long, so hold back the idle sign-out.
    Orvia.broadcast('usingSdk', true)
    view.addEventListener('exit', () => Orvia.broadcast('usingSdk', false))
    return view
  }

  /** Android's browser view can't show PDF files, so the document viewer opens them. */
  checkPdf(address = '') {
    if (!Orvia.rootScope.IS_ANDROID || !/\.pdf$/i.test(address)) return address
    return `${configConstant.DOCUMENT_VIEWER_URL}?embedded=true&url=${encodeURIComponent(address)}`
  }

  openBrowser = (event: MouseEvent) => {
    const link = (event.target as Element).closest<HTMLAnchorElement>('a[target="_blank"], a[target="_new"]')
    if (!link || event.defaultPrevented) return
    event.preventDefault()
    openAddress(link.href, link.target, !Orvia.rootScope.IS_ANDROID)
  }
}

declare module '../orvia' {
  interface Services { inAppBrowserService: InAppBrowserService }
}
Orvia.service('inAppBrowserService', () => new InAppBrowserService())
