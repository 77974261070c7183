/*
 * Keeps the state of the portal page on show in one reactive object, so views that read it through
 * the getters update when a setter runs. Besides the plain getters and setters, a few methods
 * derive something from that state: the debug output, the check of an address against the current
 * mode, and the portal's cookies. `reset` returns everything to the starting values, and
 * `forgetWithMember` gets it as its callback.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { setCookie } from '@/core/storage/appStorage'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { cookie } from './tileCookies'

/**
 * A function, so that each use gets a new object. It must list every field, even those that start
 * as `undefined`, because `reset` only overwrites the keys that it finds here.
 */
const untouched = () => ({
  baseTileID: '',
  currentTileMode: '',
  dataTileUrl: '',
  /** Leads to the portal's sign-out. */
  sessionResetUrl: '',
  sessionResetPerformed: false,
  currentUrlLoaded: '',
  ssoToken: undefined as string | undefined,
  relationshipId: undefined as string | undefined,
  debugEnabled: false,
})

/** The page of the patient portal that shows in the app, one at a time. */
export class MyChartTileService {
  #tile = reactive(untouched())

  getBaseTileID = () => this.#tile.baseTileID
  setBaseTileID(id: string) { this.#tile.baseTileID = id }
  getCurrentTileMode = () => this.#tile.currentTileMode
  setCurrentTileMode(mode: string) { this.#tile.currentTileMode = mode }
  getDataTileUrl = () => this.#tile.dataTileUrl
  setDataTileUrl(address: string) { this.#tile.dataTileUrl = address }
  getSessionResetUrl = () => this.#tile.sessionResetUrl
  setSessionResetUrl(address: string) { this.#tile.sessionResetUrl = address }
  getSessionResetPerformed = () => this.#tile.sessionResetPerformed
  setSessionResetPerformed(isDone: boolean) { this.#tile.sessionResetPerformed = isDone }
  getCurrentUrlLoaded = () => this.#tile.currentUrlLoaded
  setCurrentUrlLoaded(address: string) { this.#tile.currentUrlLoaded = address }
  getSSOToken = () => this.#tile.ssoToken
  setSSOToken(token: string) { this.#tile.ssoToken = token }
  getRelationshipId = () => this.#tile.relationshipId
  setRelationshipId(id: string) { this.#tile.relationshipId = id }
  isDebugEnabled = () => this.#tile.debugEnabled
  setDebugEnabled(isEnabled: boolean) { this.#tile.debugEnabled = isEnabled }

  /**
   * Writes into the existing object, so views that track it notice the change. `Object.assign`
   * also copies `undefined`, which is what clears the token and the relationship id. Debugging is
   * switched off too.
   */
  reset() { Object.assign(this.#tile, untouched()) }
  debug(message: string, data?: unknown) {
    // Only `undefined` is left out of the output; `null`, 0 and an empty string are still printed.
    if (this.#tile.debugEnabled) console.debug(`[debug] ${message}`, ...data === undefined ? [] : [data])
  }

  getUUID() {
    // In base 36 the number reads like '0.k3f9…'. The slice drops '0.' and keeps at most 13
    // characters, so the joined result has up to 26 and no fixed length.
    const part = () => Math.random().toString(36).slice(2, 15)
    return part() + part()
  }

  isViewingCurrentDataTile(address: string) {
    const mark = (OV_CONSTANTS.MyChartTileNameToAppURLMapping as Record<string, string>)[this.#tile.currentTileMode]
    // `mark` is tested first, because a mode without an entry has none, and `includes('')` would
    // be true for any address. A match in the stored tile URL is enough, even if the given address
    // lacks the mark.
    return !!mark && (address.includes(mark) || this.#tile.dataTileUrl.includes(mark))
  }

  setSSOCookies() {
    // The defaults turn a missing token or id into an empty value; otherwise the cookie would
    // contain the text 'undefined'.
    const { relationshipId = '', ssoToken = '' } = this.#tile
    setCookie('ssotoken', cookie('ssotoken', ssoToken))
    setCookie('relationshipid', cookie('relationshipid', relationshipId))
  }

  /** Whether the portal may still have the session of another member. */
  shouldLogout = (relationshipId: string) => !document.cookie.split('; ').includes(cookie('relationshipid', relationshipId))
}

declare module '@/core/orvia' {
  interface Services { myChartTileService: MyChartTileService }
}
Orvia.service('myChartTileService', () => new MyChartTileService())
// The service is looked up when the callback runs, not while this module loads.
forgetWithMember({ forget: () => Orvia.services.myChartTileService.reset() })
