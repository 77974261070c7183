import { RejectType } from '@uirouter/core'
import { computed, nextTick, onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants/first'
import { isVelmont } from '@/core/edition'
import { invitationIn } from '@/core/guard/invitation'
import { linkTo, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { isLeftByAnother } from '@/core/storage/tab'
import { whileHere } from '@/core/whileHere'
import { currentPage } from '@/modules/registration/wizard/currentPage'
import { forgetParams } from '@/shared/commonUtils/navigation/forgetParams'
import { passwordsOutside, registrationOutside } from '@/shared/commonUtils/navigation/outsideAccounts'
import { afterPress } from '@/shared/forms/afterPress'
import { useForm } from '@/shared/forms/useForm'
import { useBiometricMethod } from '@/views/modals/biometricMethod'
import { hideDefaultChatButton, liveChat } from './liveChat'
import { somethingWentWrong } from './loginResponse'
import { hasEverSignedIn } from './session/startSession'
import { askByItself, offerSetUp, readCredentials } from './sign_in/biometrics'
import { passesFlowGate } from './sign_in/flowGate'
import { useGuestSignIn } from './sign_in/guestSignIn'
import { openPortalDialog } from './sign_in/patientPortal'
import { useRememberedEmail } from './sign_in/rememberedEmail'
import { sealed } from './sign_in/sealed'
import { ownLink, useSignIn } from './sign_in/useSignIn'

const { templateUrls, TYPE_OF_MODAL } = OV_CONSTANTS

/** The sign-in screen. Under a campaign's address `campaign` is set, and prefixes the analytics events. */
export function LoginCtrl(services: Services, { params }: ScreenInputs, campaign?: string) {
  const { rootScope } = Orvia
  const { commonUtils, deviceService, mixPanelService, modalService, secureStorageService } = services
  const { loginData, typeOfModal, uid, token } = { ...params } as Record<string, string | undefined>
  /** The page to open after sign-in. Read anew each time, as the address may change meanwhile. */
  const wanted = {
    get next() { return params.next as string | undefined },
    get params() { return params.params as string | undefined },
  }
  /** Leads "Back" on the next screens to this one. */
  const wayBack = { back: campaign ? 'fblogin' : 'login', params: wanted }

  const vm = reactive({
    form: useForm(),
    username: '',
    password: '',
    rememberMe: false,
    pageNumber: !campaign && (hasEverSignedIn.get() || isVelmont()) ? 2 : 1,

    ajaxLoading: false,
    hasSessionEnded: rootScope.hasSessionEnded,
    isPendraMismatch: false,
    setupTouchId: false,
    showTouchIdBtn: false,
    method: useBiometricMethod(),
    languageSwitcherDisabled: false,
    unreadZendeskMessages: 0,

    isVelmont: isVelmont(),
    externalRegisterLink: registrationOutside(),
    forgotPasswordLink: computed((): string =>
      passwordsOutside() ?? linkTo('forgot_password', {}, wayBack)),
    termsLink: computed((): string => linkTo('terms_conditions', {}, wayBack)),
    privacyLink: computed((): string => linkTo('privacy_policy', {}, wayBack)),

    showForm, login, signInWithBiometrics, signInThroughPortal, register, continueAsGuest, getSupport,
    velmontEvent, fieldLeft, trackCampaign,
  })
  rootScope.hasSessionEnded = false
  const remembered = useRememberedEmail(vm)
  const { signingIn, signIn, forgetRefusal } = useSignIn(vm, wanted, !!campaign, remembered.isOf)
  const { entering, enter } = useGuestSignIn()
  const here = whileHere()
  function forgetRefusals() {
    forgetRefusal()
    entering.failure = undefined
  }

  /** Velmont only: every control reports its use. Without a name nothing is reported. */
  function velmontEvent(event: string) {
    return isVelmont() ? event : ''
  }
  function fieldLeft(name: 'Email' | 'Password') {
    if (isVelmont()) mixPanelService.trackEvent(`Entered ${name}`)
    // A field that is left before anybody has typed shows no "required" error.
    const field = vm.form.fields[name === 'Email' ? 'username' : 'password']
    if (field && !field.dirty) afterPress(() => { field.touched = false })
  }
  function trackCampaign(event: string) {
    if (campaign) mixPanelService.trackEvent(`${campaign} - ${event}`)
  }

  /** Ignores presses while another `run` is under way. If `run` resolves with true, the screen is being left, so it stays busy. */
  async function whileBusy(run: () => Promise<boolean | void>) {
    if (vm.ajaxLoading) return
    vm.ajaxLoading = true
    let isLeaving: boolean | void = false
    try { isLeaving = await run() } finally { if (!isLeaving) vm.ajaxLoading = false }
  }
  // If the next screen is refused or its files don't load, this one can be used again.
  onScopeDispose(router.transitionService.onError({}, (transition) => {
    if ([RejectType.ABORTED, RejectType.ERROR].includes(transition.error().type)) vm.ajaxLoading = false
  }) as () => void)

  function showForm() {
    trackCampaign('Clicked Continue to Login')
    vm.pageNumber = 2
    // The focused button is gone, so focus a field, but not a remembered e-mail address: the focus would clear it.
    void nextTick(() => vm.form.fields[remembered.isShown() ? 'password' : 'username']?.element()?.focus())
  }

  function login() {
    // Close the phone's keyboard, which would cover what comes next.
    if (rootScope.isMobileView) (document.activeElement as HTMLElement | null)?.blur()
    return whileBusy(async () => {
      if (!await passesFlowGate()) return
      // `sealed` fails when its code can't be loaded, or the password is too long to encrypt.
      const password = await sealed(vm.password).catch((error: unknown) => { commonUtils.captureException(error) })
      if (!password) return void (signingIn.failure = somethingWentWrong())
      return signIn({ username: remembered.username(), password })
    })
  }

  async function signInWithBiometrics(isWanted = true) {
    const credentials = await here(readCredentials(isWanted))
    if (credentials === 'refused') return
    if (credentials === 'none') {
      if (isWanted && await offerSetUp()) vm.setupTouchId = true
      return
    }
    const { username, token: touch_id } = credentials
    Object.assign(vm, { pageNumber: 2, rememberMe: true, username })
    await whileBusy(() => signIn({ username, touch_id }))
  }

  async function followLink() {
    if (await here(signIn({ jwt_token: token! }))) return true
    if (ownLink.get() !== token) return
    void services.loginFactory.redirectUser(wanted.next || 'dashboard')
    return true
  }

  function signInThroughPortal() {
    return whileBusy(async () => { if (await passesFlowGate()) openPortalDialog(wanted.next, wanted.params) })
  }

  function register() {
    return whileBusy(async () => {
      currentPage.remove()
      if (!await passesFlowGate()) return
      if (!isVelmont()) mixPanelService.trackEvent(`${campaign ?? 'Login Page - Login'} - Clicked Create an Account`)
      // If the wanted page is left over from another member, registration only leads on to it if it is an invitation.
      const isOthers = !invitationIn(wanted.next, wanted.params) && isLeftByAnother(wanted.next, '')
      const params = isOthers ? { next: undefined } : { next_param: campaign ? undefined : wanted.params }
      void openPage('onboarding', params, { wayBack, reload: true })
      return true
    })
  }

  function continueAsGuest() {
    const signInAsGuest = () => whileBusy(() => {
      forgetRefusals()
      return enter(wanted.next, wanted.params)
    })
    if (rootScope.disableRecaptcha) return signInAsGuest()
    commonUtils.openCaptchaModal(() => { void signInAsGuest() }, undefined, 'Login')
  }

  function getSupport() {
    if (isVelmont()) liveChat('Clicked Get Support')
    else liveChat(undefined, undefined, true)
  }

  function reportOpening() {
    commonUtils.updateMixpanelText(campaign ? 'FB Login Page' : 'Login Page', 'Login Page')
    if (campaign) return trackCampaign('Page Loaded')
    void nextTick(() => mixPanelService.trackEvent('Opened Page'))
    if (wanted.next !== 'facility_profile') return
    services.$googleTagManager.trackEvent('reRoutedToLoginFromExternalFacilityProfileLink')
  }

  /** Handles links that confirm a new email or hand over a session, and removes their tokens from the address. */
  function takeUpAddress() {
    if (typeOfModal === TYPE_OF_MODAL.emailUpdateVerify) {
      modalService.open({
        templateUrl: templateUrls.emailUpdateVerificationPopup, controller: 'emailUpdateVerificationCtrl', size: 'MD',
        windowClass: '', resolve: { uid: uid!, token: token!, forgetEmail: remembered.forget },
      })
    }
    if (loginData) {
      import('./sign_in/administrator').then(({ takeOverSession }) => takeOverSession(loginData, wanted.next, wanted.params), () => {})
    }
    if (loginData || typeOfModal) forgetParams(['loginData', 'typeOfModal', 'uid', 'token'])
  }

  function open() {
    reportOpening()
    if (router.globals.current.name === 'jwt_login') return void whileBusy(followLink)
    takeUpAddress()
    if (!isVelmont()) hideDefaultChatButton()
    // Error messages would stay in the old language, so clear them.
    Orvia.listen('languageChanged', forgetRefusals)
    Orvia.listen('zopimUnreadMessage', (count) => { vm.unreadZendeskMessages = count })
    services.dynamicSettingsService.anonymousDynamicSettings()
      .then((settled) => { vm.languageSwitcherDisabled = !campaign && !!settled.language_switcher_disabled }, () => {})

    if (!deviceService.isMobileApp) return
    secureStorageService.touchIdAvailable
      .then(() => { vm.showTouchIdBtn = !commonUtils.isABlackListedIosVersion(commonUtils.iOSVersion()) }, () => {})
    askByItself(() => { void signInWithBiometrics(false) })
  }
  open()
  return Object.assign(vm, { remembered, signingIn, entering, forgetRefusals })
}
export type LoginCtrl = ReturnType<typeof LoginCtrl>
