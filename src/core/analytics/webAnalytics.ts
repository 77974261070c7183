import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import { maskAddress } from '../reporting/maskAddress'
import { addScript, orders, OUTSIDE_ADDRESSES } from './outsideScripts'

/** The script only accepts `arguments` objects, no arrays. */
function order(..._order: unknown[]) {
  // eslint-disable-next-line prefer-rest-params
  orders().push(arguments)
}

export class WebAnalytics {
  #isStarted = false

  /** `page` is the pattern of the screen's address, without any values. */
  pageView(page: string) {
    if (!configConstant.GOOGLE_ANALYTICS_ID) return
    if (!this.#isStarted) this.#start()
    // Sets the page's general title, as the script's own events would send `document.title`, which may name a medicine by now.
    order('set', { page_title: Orvia.rootScope.pageTitle })
    order('event', 'page_view', { page_location: location.origin + page })
  }

  #start() {
    this.#isStarted = true
    order('js', new Date())
    order('config', configConstant.GOOGLE_ANALYTICS_ID, {
      send_page_view: false, page_location: location.origin, page_referrer: maskAddress(document.referrer),
    })
    addScript(OUTSIDE_ADDRESSES.webAnalytics, configConstant.GOOGLE_ANALYTICS_ID)
  }
}

declare module '../orvia' {
  interface Services { webAnalytics: WebAnalytics }
}
Orvia.service('webAnalytics', () => new WebAnalytics())
