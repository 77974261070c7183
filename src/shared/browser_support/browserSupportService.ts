/*
 * Looks for marks in the user agent string, read anew at each call, and refuses Internet Explorer
 * and early Edge.
 */
import { Orvia } from '@/core/orvia'

const OLDEST_EDGE = 19

export class BrowserSupportService {
  getUserAgent = () => navigator.userAgent
  #names = (text: string) => this.getUserAgent().includes(text)

  isIE10OrBelow = () => this.#names('MSIE ')
  isIE11 = () => this.#names('Trident/')
  isEdge = () => this.#names('Edge/')
  getEdgeVersion() {
    // Takes the digits before the dot: "Edge/18.17763" gives 18.
    const [, version] = /Edge\/(\d+)/.exec(this.getUserAgent()) ?? []
    return version ? Number(version) : null
  }
  isLinux = () => this.#names('Linux')
  isMac = () => this.#names('Mac')
  isWindows = () => this.#names('Win')

  /**
   * An Edge without a readable version gives null, which `Number` turns into 0, so it is refused
   * too.
   */
  isUnSupportedBrowser = () => this.isIE10OrBelow() || this.isIE11()
    || (this.isEdge() && Number(this.getEdgeVersion()) < OLDEST_EDGE)
}

declare module '@/core/orvia' {
  interface Services { browserSupportService: BrowserSupportService }
}
Orvia.service('browserSupportService', () => new BrowserSupportService())
