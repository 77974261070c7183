import { OV_CONSTANTS } from '@/core/constants/first'
import { webPortal } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { recordsOf } from '@/core/rest/recordsOf'
import type { RouteParams } from '@/core/routes'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { endAfter } from '@/core/timers'
import type { StateOption } from '@/shared/records/choice'
import type { LoginResponse } from './loginResponse'
import { endSession } from './session/endSession'

export interface GenderChoice { id: string | number, display_text: string }

const { endpoints } = OV_CONSTANTS.APIUrls

export class AccountsService {
  constructor(private services: Services) {}
  #headerProfile: Partial<MemberProfile> = {}

  #post = <T = unknown>(path: string, body: unknown = {}, params?: object) =>
    this.services.Divurodarez.one(path).post<T>(body, params)
  /** For e-mailed links: the session here may have expired, or be somebody else's, so the request goes without its token. */
  #ofLink = (path: string) => this.services.Divurodarez.one(path).forEverybody()

  login = (credentials: object) => this.#post<LoginResponse>(endpoints.login, credentials)
  guestLogin = () => this.#post<LoginResponse>(endpoints.guest_login)
  jwtLogin = (params: { jwt_token: string }) => this.#ofLink(endpoints.jwtLogin).post<LoginResponse>(params)
  recaptchaVerification = (body: { token: string }) => this.#post<{ success: boolean }>(endpoints.recaptcha_verification, body)
  validateCommonPassword = (body: { password: string }, params: { ignore_error?: boolean } = {}) =>
    this.#ofLink(endpoints.validate_common_password).post(body, params)
  forgotPassword = (body: { email: string }) => this.#post(endpoints.forgot_password, body)
  validateEmail = (email: string) => this.#post(endpoints.validate_email, { email })
  register = (body: object) => this.#post<LoginResponse>(endpoints.register, body)
  resetConfirmUser = (body: { uid: string, token: string }) => this.#ofLink(endpoints.reset_confirm_user).post(body)
  resetPassword = (body: { uid: string, token: string, new_password1: string, new_password2: string }) =>
    this.#ofLink(endpoints.reset_password).post(body)
  getGenderChoices = () =>
    this.services.Divurodarez.one(endpoints.gender_choices).inBackground().get<GenderChoice[] | null>().then(recordsOf)

  getProfile = (useCache = false) => this.services.cacheService.cacheApiCall<MemberProfile>(
    endpoints.profile, endpoints.profile, OV_CONSTANTS.SERVICE_CACHE_TIME.profile, useCache)

  /** Returns the page header's copy of the profile. A given `profile` replaces it. */
  getOrUpdateProfileData(profile?: Partial<MemberProfile>) {
    if (profile) this.#headerProfile = profile
    return this.#headerProfile
  }

  async getStateOptions(): Promise<StateOption[]> {
    const options = await this.services.cacheService.cacheApiCall<{ value: string, display_text: string }[]>(
      endpoints.state_options, endpoints.state_options, OV_CONSTANTS.SERVICE_CACHE_TIME.INFINITE, true)
    return recordsOf(options).map(({ value, display_text }) => ({ value, displayText: display_text }))
  }

  /** A plain request to the web portal; any answer at all means online. */
  async checkOnlineStatus() {
    // Browsers wait long on a dead connection, so the request ends after 15 seconds.
    const { signal, stop } = endAfter(15_000)
    try {
      return await fetch(`${webPortal}/`, { cache: 'no-store', mode: 'no-cors', signal })
    } catch (error) {
      if (error instanceof DOMException && error.name === 'AbortError' && !signal.aborted) return { status: 200, response: true }
      throw new ApiError(-1, { status: -1, data: undefined, config: { url: webPortal, method: 'GET', params: {} } })
    } finally {
      stop()
    }
  }

  /** Ends, at the server, a session that the app hasn't set up. */
  logoutBeforeProcessLogin = (authToken: string) =>
    this.services.Divurodarez.one(endpoints.logout).withHeaders({ authorization: `Token ${authToken}` }).inBackground().get()

  logout(skipServerCall = false, triggerTouchIdLogin: boolean | null = false, loginStateParams: RouteParams = {}) {
    Orvia.rootScope.triggerTouchIdLogin = triggerTouchIdLogin
    if (!skipServerCall) void this.#endAtServer()
    endSession(loginStateParams)
  }

  /** Ends the session without opening sign-in: somebody else takes over ('hand-over'), or goes on as a visitor ('expiry'). */
  makeWay(occasion: 'hand-over' | 'expiry' = 'expiry') {
    void this.#endAtServer()
    endSession(undefined, occasion)
  }

  /** Signs out at the server with the old token, once all changes sent with it have arrived. */
  async #endAtServer() {
    const { Divurodarez } = this.services
    const { authorization = '' } = Divurodarez.headers
    // Unsaved changes go out as the session ends, so let that happen first.
    await Promise.resolve()
    await Divurodarez.changesArrived()
    Divurodarez.one(endpoints.logout).withHeaders({ authorization }).get({ ignore_error: true }).catch(() => {})
  }
}

declare module '@/core/orvia' {
  interface Services { accountsService: AccountsService }
  /** The sign-in screen asks for the fingerprint at once. */
  interface RootScope { triggerTouchIdLogin?: boolean | null }
}
Orvia.service('accountsService', (services) => new AccountsService(services))
forgetWithMember({ forget: () => { Orvia.services.accountsService.getOrUpdateProfileData({}) } })
