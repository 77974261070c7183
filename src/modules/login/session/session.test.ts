import { effectScope, onScopeDispose } from 'vue'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { signInAgain } from '@/core/guard/signInAgain'
import { Orvia } from '@/core/orvia'
import { configurePlatformClient } from '@/core/rest/platformClient'
import { registerStates, router } from '@/core/router'
import { provideFiles, views } from '@/core/screens'
import type { View } from '@/core/screens'
import { inTab } from '@/core/storage/stored'
import { forgetLastSession } from '@/core/storage/tab'
import { routes } from '@/routes'
import '@/services'
import '@/shared/commonUtils/later'
import '@/core/native/inAppBrowserService'
import '@/core/native/nativeStorageService'
import { accounts } from '../../../../local_platform/areas/accounts'
import { kinfold } from '../../../../local_platform/areas/kinfold'
import { settings } from '../../../../local_platform/areas/settings'
import { Platform } from '../../../../local_platform/platform'
import type { LoginResponse } from '../loginResponse'
import { useSignIn } from '../sign_in/useSignIn'
import type { Sent } from '../sign_in/useSignIn'
import { isOwnHost } from './leaveThroughPortal'
import { forgottenBy } from './startSession'

// These services register what sign-out has to forget.
import.meta.glob('/src/modules/{my_health,settings/allergies}/**/*Service.ts', { eager: true })
const platform = new Platform({ ...accounts, ...kinfold, ...settings })
interface Request { method: string, headers: Record<string, string>, body?: string }
vi.stubGlobal('fetch', async (address: string, { method, headers, body = '{}' }: Request) => {
  const { pathname, searchParams } = new URL(address)
  const answer = await platform.handle({
    method, path: pathname.slice(1), query: Object.fromEntries(searchParams), body: JSON.parse(body) as Record<string, unknown>,
    headers: Object.fromEntries(Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value])),
  })
  const { data = answer.body } = answer.body as { data?: unknown }
  return new Response(JSON.stringify(data), { status: answer.status })
})
// The areas never load here, so their notices don't open after sign-in.
provideFiles({ template: () => undefined, controller: () => undefined }, () => Promise.reject(new Error('offline')))
registerStates(routes)
configurePlatformClient()
await Orvia.services.$featureFlags.init()

const {
  accountsService, appStorage, commonUtils, Divurodarez, emailStoreService, loginFactory, loginService, profileService,
} = Orvia.services
const { MAIN_MENU_INTRO_COMPLETED, INTRO_COMPLETED, NOT_STARTED } = OV_CONSTANTS.ONBOARDING_STEPS

const answerFor = (more: Partial<LoginResponse> = {}): LoginResponse => ({
  auth_token: platform.signIn(platform.members[0]!), email: 'ada@sample.test', username: 'ada', first_name: 'Ada',
  accepted_terms: true, onboarding_step_completed: MAIN_MENU_INTRO_COMPLETED, ...more,
})
const cookies = () => document.cookie.split('; ').filter(Boolean).map((cookie) => decodeURIComponent(cookie.split('=')[0]!)).sort()

beforeEach(async () => {
  for (const name of cookies()) appStorage.remove(name)
  localStorage.clear()
  await router.stateService.go('login').catch(() => {})
})

describe('setting up a session', () => {
  test.each([
    ['the owner of an account', {}, { is_original_user: true, isSamlLogin: false }, [false, true]],
    ['somebody who acts for another member', { is_original_user: false }, { is_original_user: false }, [false, true]],
    ['a guest', { is_guest_user: true }, {}, [true, true]],
    ['a restricted member', { is_kinfold_restricted: true, is_saml_login: true }, { isSamlLogin: true }, [false, false]],
  ])('of %s', (_, more, user, [isGuest, sharesData]) => {
    loginFactory.setCookies(answerFor(more))
    expect(appStorage.get('user_info')).toMatchObject({ uuid: 'ada', email: 'ada@sample.test', ...user })
    expect([appStorage.get('is_guest_session'), appStorage.get('KF_DATA_EXCHANGE_SWITCH')]).toEqual([isGuest, sharesData])
  })

  test.each([
    ['is remembered', '', true, 'ada@sample.test'],
    ['is forgotten without "Save email"', 'ada@sample.test', false, undefined],
    ['of another member stays', 'tom@sample.test', false, 'tom@sample.test'],
  ])('the e-mail %s', async (_, before, rememberMe, after) => {
    if (before) await emailStoreService.saveEmail(before)
    loginFactory.setCookies(answerFor(), rememberMe)
    await vi.waitFor(() => expect(appStorage.get(OV_CONSTANTS.SAVE_USER_ID_KEY)).toBe(after))
  })
})

test('who signs in finds no answers of a session that ran out, and keeps their own while they act for another', () => {
  const keys = ['questionnaire_form_data-7', 'clinicalFormData']
  const begin = (value: string) => keys.forEach((key) => appStorage.set(key, value.repeat(5_000)))
  const left = () => keys.filter((key) => appStorage.get(key))
  begin('x')
  loginFactory.setCookies(answerFor())
  expect(left()).toEqual([])
  begin('y')
  loginFactory.setCookies(answerFor(), false, true)
  expect(left()).toEqual(keys)
})

test('the address that a new password was asked for is forgotten once somebody signs in', () => {
  forgottenBy.set('ada@sample.test')
  loginFactory.setCookies(answerFor({ username: 'kin' }))
  expect(forgottenBy.get()).toBeUndefined()
})

test('whoever came through the patient portal leaves through it, also while they act for another', () => {
  loginFactory.setCookies(answerFor({ is_saml_login: true }))
  loginFactory.setCookies(answerFor({ username: 'ben' }), false, true)
  expect(appStorage.get<UserInfo>('user_info')?.isSamlLogin).toBe(true)
  loginFactory.setCookies(answerFor({ username: 'kin' }))
  expect(appStorage.get<UserInfo>('user_info')?.isSamlLogin).toBe(false)
})

test('somebody takes the last member\'s place without a moment in which another tab would find no session', () => {
  loginFactory.setCookies(answerFor())
  const tokens: unknown[] = []
  const stop = Orvia.listen('isLoggedIn', () => { tokens.push(appStorage.get('auth_token')) })
  const next = answerFor({ username: 'kin' })
  void loginFactory.processAfterLogin(next)
  stop()
  expect(tokens).toEqual([expect.any(String), next.auth_token])
  expect(appStorage.get('user_info')).toMatchObject({ uuid: 'kin' })
})

test('who has just registered still has after a reload what they have begun', () => {
  loginFactory.setCookies(answerFor({ username: 'paula' }))
  const draft = inTab('draft')
  draft.set({ pain: 3 })
  forgetLastSession()
  expect(draft.get()).toEqual({ pain: 3 })
})

describe('the first screen after sign-in', () => {
  const labs = encodeURIComponent('{"scrollTo":"7"}')
  test.each<[string, Partial<LoginResponse>, string | null, string | null, string, object]>([
    ['is the dashboard', {}, null, null, 'dashboard', {}],
    ['is the wanted one', {}, 'labs', labs, 'labs', {}],
    ['is the dashboard in place of one that is unknown', {}, 'nowhere', null, 'dashboard', {}],
    ['is the dashboard in place of one whose record is not named', {}, 'facility_profile', null, 'dashboard', {}],
    ['shows the terms to who has not accepted them', { accepted_terms: false }, 'labs', labs, 'onboarding', { showPrivacyPage: 'true' }],
    ['introduces a new member', { onboarding_step_completed: NOT_STARTED }, 'labs', null, 'introduction', {}],
    ['goes on with the to-dos', { onboarding_step_completed: INTRO_COMPLETED }, null, null, 'onboarding_todo_list', {}],
  ])('%s', async (_, more, next, params, state, stateParams) => {
    await loginFactory.processAfterLogin(answerFor(more), next, params)
    await vi.waitFor(() => expect(router.globals.current.name).toBe(state))
    expect(router.globals.params).toMatchObject(stateParams)
  })

  const [open, link] = [true, false]
  /** The pages on which a session ended, in order, each with how it was reached: already `open`, or just opened by a `link`. */
  test.each<[string, string, [page: string, wasOpen: boolean][], string, string?]>([
    ['the page where their own session has ended', 'ada', [['labs', open]], 'labs'],
    ['not the page where somebody else\'s has', 'kin', [['labs', open]], 'dashboard'],
    ['not that page either when "Back" has led there', 'kin', [['labs', open], ['labs', open]], 'dashboard'],
    ['the page of a link, though somebody else\'s session has run out', 'kin', [['labs', link]], 'labs'],
    ['the page of a link that was opened after that', 'kin', [['labs', open], ['labs', link]], 'labs'],
    ['not the page to which "Back" has led from a link', 'kin', [['support', link], ['labs', open]], 'dashboard'],
    ['not the page to which "Back" and "Forward" have led again', 'kin', [['labs', open], ['support', open]], 'dashboard', 'labs'],
    ['the one for whom a message was', 'kin', [['kinfold_switch', open]], 'kinfold_switch'],
    ['the page to which their own way in leads', 'guest', [['labs', open]], 'support', 'support'],
  ])('is %s', async (_, username, pages, state, own) => {
    await loginFactory.processAfterLogin(answerFor())
    await vi.waitFor(() => expect(router.globals.current.name).toBe('dashboard'))
    for (const [page, wasOpen] of pages) {
      if (!wasOpen) history.pushState(null, '')
      signInAgain(page, { username: 'ben' })
      await vi.waitFor(() => expect(router.globals.params.next).toBe(page))
    }
    const { next, params } = router.globals.params as Record<string, string>
    await loginFactory.processAfterLogin(answerFor({ username }), own ?? next, params)
    await vi.waitFor(() => expect(router.globals.current.name).toBe(state))
  })

  test.each([['a relative\'s page', 1, 'dashboard'], ['their own', Infinity, 'labs']])(
    'after "Back" at sign-in has led to %s', async (_, since, state) => {
      await loginFactory.processAfterLogin(answerFor())
      signInAgain('support')
      history.replaceState({ since }, '')
      signInAgain('labs')
      await loginFactory.processAfterLogin(answerFor(), 'labs')
      await vi.waitFor(() => expect(router.globals.current.name).toBe(state))
    })

  test('is no page that was open before somebody signed out', async () => {
    await loginFactory.processAfterLogin(answerFor())
    await vi.waitFor(() => expect(router.globals.current.name).toBe('dashboard'))
    history.replaceState({ since: 1 }, '')
    accountsService.logout()
    signInAgain('labs')
    await loginFactory.processAfterLogin(answerFor({ username: 'kin' }), 'labs')
    await vi.waitFor(() => expect(router.globals.current.name).toBe('dashboard'))
  })

  test('opens without a list of invitations, too', async () => {
    vi.spyOn(Orvia.services.kinfoldService, 'getFamilyInviteList').mockResolvedValueOnce(null as never)
    await loginFactory.processAfterLogin(answerFor(), 'support')
    await vi.waitFor(() => expect(router.globals.current.name).toBe('support'))
  })

  test.each([undefined, 'nowhere'])('offers the invitations that wait, wanted: %s', async (wanted) => {
    const kim = platform.members.find(({ name }) => name === 'kin')!
    await loginFactory.processAfterLogin(answerFor({ auth_token: platform.signIn(kim) }), wanted)
    await vi.waitFor(() => expect(String(router.globals.params.openInvitesModal)).toBe('true'))
  })
})

test.each([
  'register%2F%3Ffirst_name%3DRosa%26email%3Drosa%252Bapp%2540sample.test', 'register/?first_name=Rosa&email=rosa%2Bapp%40sample.test',
])('who registers by way of the portal on the phone still comes to the wanted page: %s', async (endpoint) => {
  vi.spyOn(Orvia.services.deviceService, 'isMobileApp', 'get').mockReturnValueOnce(true)
  vi.spyOn(Orvia.services.inAppBrowserService, 'openUntil').mockImplementationOnce((_, leadsBack, comeBack) => {
    const address = `https://${location.host}/#/?endpoint=${endpoint}`
    if (leadsBack(address)) comeBack(address)
    return {} as never
  })
  appStorage.set('next', 'labs')
  appStorage.set('next_params', 'seven')
  loginFactory.patientPortalLogin('labs', 'seven')
  await vi.waitFor(() => expect(router.globals.params).toMatchObject({
    first_name: 'Rosa', email: 'rosa+app@sample.test', next: 'labs', next_param: 'seven',
  }))
  expect([appStorage.get('next'), appStorage.get('next_params')]).toEqual([undefined, undefined])
})

test.each<[string, Sent, string]>([
  ['whoever comes back from there', { jwt_token: 'jwt-ok' }, 'labs'],
  ['nobody who signs in here instead', { username: 'ada@sample.test', touch_id: 'finger' }, 'dashboard'],
])('what was wanted before the trip to the patient portal opens to %s', async (_, sent, state) => {
  platform.members[0]!.touchId = 'finger'
  vi.spyOn(Orvia.services.deviceService, 'isMobileApp', 'get').mockReturnValueOnce(true)
  vi.spyOn(Orvia.services.inAppBrowserService, 'openUntil').mockReturnValueOnce({} as never)
  appStorage.set('next', 'labs')
  loginFactory.patientPortalLogin('labs')
  const screen = { form: { setError: () => {} } as never, isPendraMismatch: false, rememberMe: false, setupTouchId: false }
  await useSignIn(screen, {}, false, () => false).signIn(sent)
  await vi.waitFor(() => expect(router.globals.current.name).toBe(state))
  expect(appStorage.get('next')).toBeUndefined()
})

test('a chat that did not arrive is told, and the next press fetches it again', async () => {
  const key = vi.spyOn(configConstant, 'ZOPIM_API_KEY', 'get').mockReturnValue('key')
  const append = vi.spyOn(document.head, 'append').mockImplementation((script) => { (script as HTMLElement).dispatchEvent(new Event('error')) })
  const told = vi.spyOn(commonUtils, 'openErrorModal').mockReturnValue()
  for (const times of [1, 2]) {
    loginFactory.liveChat()
    await vi.waitFor(() => expect(told).toHaveBeenCalledTimes(times))
  }
  key.mockRestore()
  append.mockRestore()
})

describe('signing out', () => {
  // A member's keys, among them some of earlier versions, and of areas that haven't loaded.
  const ofMember = ['original_user_email', 'hidden_challenges', 'onboarding_progress', 'kinfold_members', 'onboarding_step_completed']
  const ofDevice = ['APP_LANG', 'cookie_accepted', 'ever_logged_in', 'showHealthInformationModal', 'touchIdEnabled']

  test('leaves nothing of the member on the device', async () => {
    loginFactory.setCookies(answerFor())
    for (const key of ['source_count', 'fhirToken', 'privacyStep']) appStorage.set(key, 'Ada')
    for (const key of [...ofMember, ...ofDevice]) localStorage.setItem(key, 'Ada')
    sessionStorage.setItem('user', 'Ada')
    await emailStoreService.saveEmail('ada@sample.test')
    accountsService.getOrUpdateProfileData({ id: 1 })
    profileService.memberProfile = { id: 1 } as MemberProfile
    Orvia.services.$mixPanel.addSuperProperties({ distinct_id: 1_000, client: 'orvia' })
    loginService.setTFADataString('a code is on its way')
    const asked = accountsService.getProfile()

    accountsService.logout()
    expect(Object.keys(localStorage).sort()).toEqual(['analyticsSuperProps', ...ofDevice].sort())
    expect(localStorage.getItem('analyticsSuperProps')).toBe('{"guest_user":false}')
    expect(cookies()).toEqual([OV_CONSTANTS.SAVE_USER_ID_KEY])
    expect(sessionStorage).toHaveLength(0)
    expect([accountsService.getOrUpdateProfileData(), profileService.memberProfile, loginService.getTFADataString()])
      .toEqual([{}, null, undefined])
    expect(Divurodarez.headers.authorization).toBeUndefined()
    const askedAgain = accountsService.getProfile(true)
    expect(askedAgain).not.toBe(asked)
    await askedAgain.catch(() => {})
  })

  test('closes the page first, which may still store something', () => {
    loginFactory.setCookies(answerFor())
    const scope = effectScope(true)
    scope.run(() => onScopeDispose(() => appStorage.set('half-filled', 'Ada')))
    views.push({ scope } as View)
    accountsService.logout()
    expect([views.length, cookies().includes('half-filled')]).toEqual([0, false])
  })

  test('goes on where the script of a chat fails', () => {
    loginFactory.setCookies(answerFor())
    loginFactory.liveChat()
    vi.spyOn(window.$zopim!.livechat, 'clearAll').mockImplementationOnce(() => { throw new Error('chat') })
    accountsService.logout()
    expect([cookies(), Divurodarez.headers.authorization]).toEqual([[], undefined])
  })

  test('leaves no name in the chat for whoever writes next', () => {
    loginFactory.setCookies(answerFor({ last_name: 'Fenwick' }))
    loginFactory.liveChat()
    const setName = vi.spyOn(window.$zopim!.livechat, 'setName')
    loginFactory.liveChat()
    accountsService.logout()
    loginFactory.liveChat()
    expect(setName.mock.calls).toEqual([['Ada Fenwick'], ['']])
  })

  test('the chat names whoever is acted for from now on', () => {
    loginFactory.setCookies(answerFor({ last_name: 'Fenwick' }))
    loginFactory.liveChat()
    const setName = vi.spyOn(window.$zopim!.livechat, 'setName').mockClear()
    loginFactory.setCookies(answerFor({ first_name: 'Ben', last_name: 'Marsh' }), false, true)
    Orvia.broadcast('isLoggedIn', true)
    expect(setName.mock.calls).toEqual([['Ben Marsh']])
  })

  test.each([
    [`https://${location.host}/#/`, true], [`https://api.${location.host}/`, false],
    [`https://elsewhere.example/?from=${location.host}`, false], ['about:blank', false],
  ])('through the portal ends at our own host: %s', (address, isOwn) => {
    expect(isOwnHost(address)).toBe(isOwn)
  })

  test('tells the platform with the token that goes, once what was changed with it has arrived', async () => {
    const { auth_token } = answerFor()
    loginFactory.setCookies(answerFor({ auth_token }))
    let arrive = (_: Response) => {}
    vi.spyOn(globalThis, 'fetch').mockReturnValueOnce(new Promise((arrived) => { arrive = arrived }))
    void profileService.setUserLanguage('es')
    accountsService.logout()
    await new Promise((soon) => { setTimeout(soon, 20) })
    expect(platform.tokens.has(auth_token)).toBe(true)
    arrive(new Response('{}'))
    await vi.waitFor(() => expect(platform.tokens.has(auth_token)).toBe(false))
  })

  test('leads guests to sign-in, too, except to register', async () => {
    loginFactory.setCookies(answerFor({ is_guest_user: true }))
    accountsService.logout(true, null, { next: 'labs' })
    await vi.waitFor(() => expect(router.globals.params.next).toBe('labs'))
    expect(router.globals.current.name).toBe('login')

    loginFactory.setCookies(answerFor({ is_guest_user: true }))
    commonUtils.guestSignUp()
    await vi.waitFor(() => expect(router.globals.current.name).toBe('onboarding'))
  })
})
