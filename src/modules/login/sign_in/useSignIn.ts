import { nextTick } from 'vue'
import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'
import { configConstant } from '@/core/environment'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalOf } from '@/core/rest/refusals'
import { sending } from '@/core/sending/sending'
import { inBrowser } from '@/core/storage/stored'
import { translate } from '@/core/texts/texts'
import type { OvForm } from '@/shared/forms/useForm'
import { hideChat } from '../liveChat'
import { somethingWentWrong } from '../loginResponse'
import type { LoginResponse } from '../loginResponse'
import { resetBiometrics } from './biometrics'
import { takeParked } from './patientPortal'
import { stateAfterRefusal } from './refusal'
import type { SignInRefusal } from './refusal'
import { startSecondStep } from './secondStep'

export type Sent = { username: string, password: string } | { username: string, touch_id: string } | { jwt_token: string }

export interface SignInScreen {
  form: OvForm
  isPendraMismatch: boolean
  rememberMe: boolean
  setupTouchId: boolean
}

const { settings, templateUrls } = OV_CONSTANTS
/** Token of the link that opened this session. It works once, so following the link again just goes on with the session. */
export const ownLink = inBrowser<string>('own_link')

/** Every sign-in, from the request to the first screen or to what has to come before it. */
export function useSignIn(
  screen: SignInScreen, wanted: { next?: string, params?: string }, isCampaign: boolean, isRemembered: (email?: string) => boolean,
) {
  const { services } = Orvia
  const context = () => ({ ...wanted, rememberMe: screen.rememberMe, setupTouchId: screen.setupTouchId })
  let tried: Sent
  let isLeaving = false
  // No text for a sign-in link: its page has one of its own.
  const failed = () => 'jwt_token' in tried ? undefined : somethingWentWrong()
  const signingIn = sending(failed, {
    mayRepeat: true,
    outcomes: {
      [settings.BAD_REQUEST]: (error) => explain(error, tried),
      [settings.FORBIDDEN_CODE]: ({ response }) => {
        const detail = (response.data as { detail?: string } | null)?.detail
        return detail ? refuse(detail) : failed()
      },
      [settings.LOCKED_CODE]: () => {
        services.modalService.open({
          templateUrl: templateUrls.accountLockedModal, controller: 'accountLockedCtrl', windowClass: 'modal-center-vertical',
        })
      },
    },
  })

  /** Shows the text below the password field, if a password was sent. */
  function refuse(text: string) {
    if (!('password' in tried)) return text
    screen.form.setError('password', text)
  }

  function forgetRefusal() {
    signingIn.failure = undefined
    screen.isPendraMismatch = false
    screen.form.setError('password', '')
  }

  /** If a sign-in link finds another member's session, ends that, as the pages of the next steps open for visitors only. */
  function makeWay(sent: Sent) {
    if ('jwt_token' in sent && services.appStorage.get('auth_token')) services.accountsService.makeWay()
  }

  /** Returns whether the screen is being left. */
  async function signIn(sent: Sent): Promise<boolean> {
    const { accountsService } = services
    isLeaving = false
    tried = sent
    forgetRefusal()
    await signingIn.send(() => 'jwt_token' in sent ? accountsService.jwtLogin(sent) : accountsService.login(sent),
      async (answer) => { isLeaving = await accepted(answer, sent) })
    return isLeaving
  }

  async function accepted(answer: LoginResponse | null, sent: Sent) {
    if (!answer?.auth_token && !answer?.two_factor_auth_type) {
      signingIn.failure = failed()
      return false
    }
    // Sign-in links have no "Save email" box, so a remembered member stays remembered, with their fingerprint.
    if ('jwt_token' in sent) screen.rememberMe = isRemembered(answer.email)
    hideChat()
    services.appStorage.remove('my_health_journey_id')
    // The screen wanted before the trip to the patient portal counts only for the member who returns from there.
    const parked = takeParked()
    if ('jwt_token' in sent && (parked.next || parked.params)) wanted = parked
    if (!answer.two_factor_auth_type) return goOn(answer, sent)

    makeWay(sent)
    services.mixPanelService.trackEvent('Login with 2FA')
    const outcome = await startSecondStep(answer, context())
    return outcome === 'again' ? signIn(sent) : outcome === 'left'
  }

  async function goOn(answer: LoginResponse, sent: Sent) {
    try { await services.loginFactory.loginSuccessHandling(answer) } catch { return false }

    const { DEMO_ACCOUNT_EMAIL, APP_ENV } = configConstant
    const isDemo = !!DEMO_ACCOUNT_EMAIL && answer.email === DEMO_ACCOUNT_EMAIL && APP_ENV.includes('demo')
    void services.loginFactory.processAfterLogin(
      answer, isDemo ? 'documents_update' : wanted.next, wanted.params, screen.rememberMe, false, screen.setupTouchId)
    if ('jwt_token' in sent) ownLink.set(sent.jwt_token)
    // The last session may have been a guest's that ran out, so reset `guest_user`.
    services.$mixPanel.addSuperProperties({ guest_user: false })
    services.$mixPanel.registerBasicSuperProperties()

    if (answer.nps_events?.length) Orvia.rootScope.npsEvents = answer.nps_events
    screen.setupTouchId = false
    if (!isCampaign) void nextTick(() => signInToAuthService(answer, sent))
    return true
  }

  function signInToAuthService({ auth_token, email = '' }: LoginResponse, sent: Sent) {
    const secret = 'password' in sent ? sent.password : 'touch_id' in sent ? sent.touch_id : undefined
    return services.FHIRAuthService.login('username' in sent ? sent.username : email, secret, auth_token)
  }

  function explain(error: ApiError, sent: Sent) {
    const refusal = (error.response.data ?? {}) as SignInRefusal
    if ('touch_id' in sent) resetBiometrics()
    const target = stateAfterRefusal(refusal, 'username' in sent ? sent : {}, context())
    if (target) {
      isLeaving = true
      makeWay(sent)
      return void openPage(target.state, target.params, { wayBack: { back: 'login', params: wanted } })
    }

    const text = refusalOf(error, 'error_message') ?? refusalOf(error, 'email_unclaimed')
    if (text) return refuse(text)
    if (!('password' in sent)) return
    if (THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.PENDRA_PORTAL) screen.isPendraMismatch = true
    else refuse(translate('Username and password do not match'))
  }

  return { signingIn, signIn, forgetRefusal }
}

declare module '@/core/orvia' {
  interface RootScope {
    /** Surveys that may be offered to members who have just signed in. */
    npsEvents?: string[]
  }
}
