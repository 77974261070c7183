/*
 * Opens pages through the real router with the guard installed, and checks which page shows in the
 * end. The services around it are small fakes that read `kinfold`, `settings`, `profile` and
 * `onboardingStep` when they are called, so a test sets these first, then signs in and calls
 * `open`. Before each test they are set back, the session is removed and `page_not_found` is
 * opened. The answer of `kinfoldPermissions` isn't set back: a test in which the rights are read
 * anew has to set it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import { registerStates, router } from '../router'
import { ApiError } from '../rest/client'
import { readWayBack } from '../wayBack'
import { installGuard } from './index'
import { rightRefused } from './kinfoldPermissions'
import { goOnWithoutSession } from './withoutSession'
import '../storage/appStorage'
import '../constants/orvia_values'
import '@/shared/commonUtils'

const { MAIN_MENU_INTRO_COMPLETED, NOT_STARTED } = OV_CONSTANTS.ONBOARDING_STEPS
/**
 * The query parameters have to be declared here, or the router would drop what a test passes. A
 * `url` in `more` replaces the whole pattern.
 */
const page = (name: string, more = {}) => ({ name, url: `/${name}/?params&next&showPrivacyPage`, ...more })

// The two allergy pages share a section but differ in the right they need, so a member who may
// only read gets into one and not the other.
registerStates([
  page('login', { url: '/login/?params&next&loginData' }), page('onboarding', { url: '/onboarding/?params&next&showPrivacyPage&isSSOFlow' }), page('dashboard'), page('introduction'), page('terms_conditions'), page('page_not_found'),
  page('email_update_verify'), page('kinfold_no_access'), page('server_error'), page('high_volume_requests_error'), page('cookies_policy'), page('journeys'),
  page('kinfold', { url: '/kinfold/?acceptInviteToken' }), page('kinfold_switch', { url: '/kinfold-switch/{username}/?redirectTo' }), page('jwt_login'),
  page('allergies', { kinfoldSection: 'allergy' }), page('add_allergy', { kinfoldSection: 'allergy', permission: 'all' }),
  page('rewards'), page('support'), page('article', { url: '/support/{id}/' }), page('share_access', { url: '/health-id/clinical/share/{shareId}/' }), page('journey', { memberPermissions: ['rewards_permission'] }),
])
installGuard()

/**
 * Does nothing but record its calls. A visit that ends in a sign-out therefore leaves the page
 * before it showing, which is `page_not_found` unless the test has opened another.
 */
const logout = vi.fn()
/**
 * Unlike `logout`, this really ends the session, so that the guard goes on as for a visitor.
 */
const makeWay = vi.fn(() => appStorage.remove('auth_token'))
const kinfold = {
  rights: undefined as Record<string, { all: boolean, read: boolean }> | undefined,
  complete: true,
  getPermissions: () => kinfold.rights,
  // Without a stored answer the member counts as acting for themselves. The guest tests rely on
  // this when they pass undefined.
  isOriginalUser: () => appStorage.get<UserInfo>('user_info')?.is_original_user ?? true,
  getKinfoldSwitchChoices: async () => [],
  findOriginalUserUsername: async () => 'alma',
  kinfoldPermissions: vi.fn(),
  // Has to be called before `setPermissions`, which derives the rights from this flag: all rights
  // for allergies if it is true, otherwise none.
  setHasCompleteAccess: (flag: boolean) => { kinfold.complete = flag },
  setHasNotificationSectionAccess: () => {},
  setPermissions: () => { use(kinfold.complete ? { allergy: { all: true, read: true } } : {}) },
}
/**
 * Sets the service's rights and their copy in `rootScope` together, so that a test starts with
 * both in agreement.
 */
const use = (rights: typeof kinfold.rights) => {
  kinfold.rights = rights
  Orvia.rootScope.kinfoldSectionPermissions = rights as never
}
const settings = { rewards: true, disabled: [] as string[] }
let onboardingStep = MAIN_MENU_INTRO_COMPLETED

const stand = (name: string, service: object) => Orvia.service(name as never, () => service as never)
stand('accountsService', { logout, makeWay })
stand('kinfoldService', kinfold)
let profile: Partial<MemberProfile>
stand('profileService', { getProfile: async () => profile })
stand('onboardingService', { getCompletedOnboardingStep: () => onboardingStep, hasQuestionsLeft: () => false })
stand('npsV2Service', { setNpsClientHeaders: () => {} })
stand('deviceService', { isMobileApp: false })
stand('Divurodarez', { headers: { authorization: 'Token t' }, setConfigurationAuthHeader: () => {} })
stand('dynamicSettingsService', {
  forgetFailures: () => {},
  memberDynamicSettings: async () => ({ member_permissions: { rewards_permission: settings.rewards } }),
  clientFeatures: async () => ({ guest_user_settings: { disabled_pages: settings.disabled } }),
  clientConfigurations: async () => ({}),
})

const { appStorage } = Orvia.services
/**
 * Writes the session straight to the storage, without the real sign-in. `user` comes last, so even
 * an undefined field replaces the standard one.
 */
const signIn = (user: Partial<UserInfo> = {}) => {
  appStorage.set('auth_token', 't')
  appStorage.set('user_info', { is_original_user: true, accepted_terms: true, ...user })
}
/** Opens a state and returns the page that shows in the end. */
async function open(state: string, params = {}, options = {}) {
  // The promise rejects when the guard refuses or replaces the visit, which many tests expect.
  // What counts is the page that shows afterwards.
  await router.stateService.go(state, params, options).catch(() => {})
  // The guard may start another visit after the first has ended, so wait until none is under way.
  await vi.waitFor(() => expect(router.globals.transition).toBeNull())
  return router.globals.current.name
}

beforeEach(async () => {
  for (const key of ['auth_token', 'user_info', 'is_guest_session']) appStorage.remove(key)
  onboardingStep = MAIN_MENU_INTRO_COMPLETED
  profile = { accepted_terms: true }
  settings.rewards = true
  settings.disabled = []
  use({ allergy: { all: false, read: true } })
  kinfold.complete = false
  // With a page to come from, a visit doesn't look like the first one after a start of the app.
  // Tests of links clear this.
  Orvia.rootScope.fromState = { name: 'journeys', url: '' }
  await open('page_not_found')
  // Comes last, to forget any call that opening the page above has caused.
  logout.mockClear()
})

test('a visitor is signed out to the sign-in screen, which keeps the wanted screen', async () => {
  expect(await open('allergies', { next: 'x' })).toBe('page_not_found')
  expect(logout).toHaveBeenCalledWith(true, null, { next: 'allergies', params: expect.stringContaining('x') })
  expect(await open('terms_conditions')).toBe('terms_conditions')
})

// The rights set before each test are `read` without `all` for allergies, so `allergies` opens and
// `add_allergy` doesn't. The introduction is refused because the onboarding step is the completed
// one.
test.each([
  ['reads what they may read', 'allergies', {}, 'allergies'],
  ['is kept from what needs all rights', 'add_allergy', {}, 'kinfold_no_access'],
  ['is turned away from sign-in', 'login', {}, 'dashboard'],
  ['reaches the terms they have to accept', 'onboarding', { showPrivacyPage: true }, 'onboarding'],
  ['has the introduction behind them', 'introduction', {}, 'dashboard'],
])('a member %s', async (_, state, params, end) => {
  signIn()
  expect(await open(state, params)).toBe(end)
})

// With a valid referrer the guard signs the last member out and passes `loginData` on. Otherwise
// the data is ignored, and the visit is treated like any member's visit to sign-in.
test.each([true, false])('a session that is handed over takes the place of the last one, if the administration does it: %s', async (isValid) => {
  stand('loginService', { isValidReferrer: () => isValid })
  signIn()
  expect(await open('login', { loginData: 'next member' })).toBe(isValid ? 'page_not_found' : 'dashboard')
  expect(logout.mock.calls).toEqual(isValid ? [[true, null, expect.objectContaining({ loginData: 'next member' })]] : [])
})

// `since` is kept in the state of the history entry. A number there marks an entry that the
// browser leads back to, and undefined a link that was just opened.
test.each<[string, string, object, isGuest: boolean, since: number | undefined, end: string, makesWay: boolean]>([
  ['opens sign-in to guests, whose session ends', 'login', { next: 'labs' }, true, undefined, 'login', true],
  ['that the browser leads back to opens nothing to guests', 'login', {}, true, 1, 'dashboard', false],
  ['to sign-in opens nothing to members', 'login', {}, false, undefined, 'dashboard', false],
  ['of the patient portal opens the registration, whoever is still signed in', 'onboarding', { isSSOFlow: 'true' }, false, undefined, 'onboarding', true],
  ['with a token is tried, and ends nothing before it is accepted', 'jwt_login', {}, false, undefined, 'jwt_login', false],
])('a link %s', async (_, state, params, isGuest, since, end, makesWay) => {
  signIn({ is_original_user: !isGuest })
  appStorage.set('is_guest_session', isGuest)
  Orvia.rootScope.fromState = undefined
  makeWay.mockClear()
  history.replaceState({ since }, '')
  // The source 'url' makes the visit look like one that came from the address bar, not from a
  // button in the app.
  expect(await open(state, params, { source: 'url' })).toBe(end)
  expect(makeWay).toHaveBeenCalledTimes(makesWay ? 1 : 0)
})

test('an invitation is accepted by whoever has signed in, not by whom they act for', async () => {
  signIn({ is_original_user: false })
  // The member acts for somebody here, so the guard first switches back to 'alma'. `redirectTo`
  // carries the invitation along, to be accepted after the switch.
  expect(await open('kinfold', { acceptInviteToken: 'INV1' })).toBe('kinfold_switch')
  expect(router.globals.params).toMatchObject({ username: 'alma', redirectTo: expect.stringContaining('INV1') })
})

test('"Back" leads past all pages that were refused', async () => {
  signIn()
  await open('journeys')
  await open('add_allergy')
  // These parameters of the refusal page hold the way back. The second refusal starts on that page
  // itself and must not replace them, or "Back" would lead to a refused page.
  const { params } = router.globals.params
  expect(await open('add_allergy', { next: 'x' })).toBe('kinfold_no_access')
  expect(router.globals.params.params).toBe(params)
})

// `signIn` stores that the terms are accepted. Only a profile that says false outweighs this; one
// that doesn't mention them changes nothing.
test.each([
  ['says that they have not', 'support', { accepted_terms: false }, 'onboarding'],
  ['doesn\'t say so, though sign-in has', 'support', {}, 'support'],
  ['isn\'t asked on a page that may be for somebody else', 'email_update_verify', { accepted_terms: false }, 'email_update_verify'],
])('whether members have accepted the terms: the profile %s', async (_, page, answer, end) => {
  profile = answer
  signIn()
  await open(page)
  // The profile is checked after the page has opened. Where nothing should follow there is no
  // event to wait for, so give a late redirect time to happen.
  await new Promise((done) => { setTimeout(done, 50) })
  expect(router.globals.current.name).toBe(end)
})

test('a new member goes through the introduction first, and can still read the terms', async () => {
  onboardingStep = NOT_STARTED
  signIn()
  expect(await open('allergies')).toBe('introduction')
  expect(await open('terms_conditions')).toBe('terms_conditions')
  // During onboarding the app may open this page, but no visit can begin with it.
  expect(await open('journey')).toBe('journey')
  // Without rights the guard has to read them again, as at the start of a visit, and this time
  // `journey` gives way to the introduction.
  use(undefined)
  kinfold.kinfoldPermissions.mockResolvedValue({ has_complete_access: true })
  // The changed parameter matters: the router ignores a visit to the page that is already open
  // with the same parameters.
  expect(await open('journey', { next: 'x' })).toBe('introduction')
})

test('without the rights nothing opens but a page that says so, and leads on once they can be read', async () => {
  signIn()
  // With the onboarding unfinished too, the test shows that the error page comes before the
  // introduction.
  onboardingStep = NOT_STARTED
  // Removes only the service's rights. The copy in `rootScope` still holds the old ones, and the
  // guard is expected to clear it.
  kinfold.rights = undefined
  kinfold.kinfoldPermissions.mockRejectedValue(new ApiError(500, { status: 500, data: {}, config: { url: '', method: 'GET', params: {} } }))
  expect(await open('allergies', { next: 'x' })).toBe('server_error')
  expect(Orvia.rootScope.kinfoldSectionPermissions).toBeUndefined()
  expect(await open('support')).toBe('server_error')
  expect(await open('allergies', { next: 'x' })).toBe('server_error')
  // `startAnew` reads this to reload the wanted page, so the error page must not take its place,
  // even after several failures.
  expect(Orvia.rootScope.previousState).toMatchObject({ state: 'allergies', params: { next: 'x' } })

  onboardingStep = MAIN_MENU_INTRO_COMPLETED
  kinfold.kinfoldPermissions.mockResolvedValue({ has_complete_access: true })
  expect(await open('allergies')).toBe('allergies')
})

test('rights that arrive after a switch open nothing to the next member', async () => {
  signIn()
  use(undefined)
  kinfold.kinfoldPermissions.mockImplementation(async () => {
    // The token changes while the rights are on their way, as if somebody else had signed in. The
    // answer then belongs to the member before and has to be dropped.
    appStorage.set('auth_token', 'of the next')
    return { has_complete_access: true }
  })
  expect(await open('allergies')).toBe('page_not_found')
  expect(kinfold.rights).toBeUndefined()
})

test.each([[true, 'allergies'], [false, 'kinfold_no_access']])('a right that is taken back meanwhile closes its page to whoever acts for somebody; own account: %s', async (is_original_user, end) => {
  signIn({ is_original_user })
  await open('allergies')
  // The next reading yields no rights at all, so the page that is open has lost the one it needs.
  kinfold.kinfoldPermissions.mockResolvedValue({ has_complete_access: false })
  await rightRefused()
  await vi.waitFor(() => expect(router.globals.transition).toBeNull())
  expect(router.globals.current.name).toBe(end)
})

test('a guest can\'t open the pages that the client closed', async () => {
  signIn({ is_original_user: undefined })
  appStorage.set('is_guest_session', true)
  // Closed pages come as full addresses. Only the page itself is closed: '/support/' doesn't cover
  // '/support/1/', so the article still opens.
  settings.disabled = ['https://app.test/#/support/']
  expect(await open('support')).toBe('kinfold_no_access')
  expect(await open('article', { id: '1' })).toBe('article')
})

test('a guest is led to sign-in with an invitation, which its page would use up', async () => {
  signIn({ is_original_user: undefined })
  appStorage.set('is_guest_session', true)
  expect(await open('kinfold', { acceptInviteToken: 'INV1' })).toBe('page_not_found')
  expect(logout).toHaveBeenCalledExactlyOnceWith(false, null, { next: 'kinfold', params: expect.stringContaining('INV1') })
  // Without an invitation the same page is open to guests, so it is the token that leads to
  // sign-in.
  expect(await open('kinfold')).toBe('kinfold')
})

test.each([
  ['for a record, which guests don\'t have', 'allergies', 1],
  ['but not for what somebody has shared', 'share_access', 0],
])('a link leads guests to sign-in %s', async (_, state, times) => {
  signIn({ is_original_user: undefined })
  appStorage.set('is_guest_session', true)
  // As after a start of the app: no page has been shown yet.
  router.globals.successfulTransitions.clear()
  history.replaceState({}, '')
  await open(state, { shareId: '7' })
  expect(logout).toHaveBeenCalledTimes(times)
})

test('without the rewards permission a reward page leads on to the journey, and "Back" to the page before', async () => {
  signIn()
  settings.rewards = false
  await open('support')
  const visited = history.length
  await open('rewards')
  // The move to the journey may begin after `open` has returned, so wait for it.
  await vi.waitFor(() => expect(router.globals.current.name).toBe('journeys'))
  expect(readWayBack().back).toBe('support')
  // One more entry, not two: the refused reward page leaves none behind, so "Back" doesn't run
  // into it again.
  expect(history.length).toBe(visited + 1)
})

test('only who has signed in may act for others, and with their session they are asked for them', async () => {
  const done: string[] = []
  vi.spyOn(Orvia.services.Divurodarez, 'setConfigurationAuthHeader').mockImplementation(() => { done.push('session') })
  vi.spyOn(kinfold, 'getKinfoldSwitchChoices').mockImplementation(async () => {
    done.push('choices')
    return []
  })
  await open('terms_conditions')
  expect(done).toEqual([])
  signIn()
  await open('support')
  // The session's header has to be set before the choices are requested. Only the first two calls
  // are compared, as more may follow.
  expect(done.slice(0, 2)).toEqual(['session', 'choices'])
})

test.each([
  ['from a page of their own learns at sign-in that the session has ended', 'dashboard', true],
  ['by a link, and may be somebody else, doesn\'t', '', false],
])('who came to a page for everybody %s', async (_, from, isTold) => {
  signIn()
  await open('terms_conditions')
  // The empty name stands for a visit by a link, with no page of the app before it.
  Orvia.rootScope.fromState = { name: from } as never
  expect([goOnWithoutSession(), Orvia.rootScope.hasSessionEnded, router.globals.current.name]).toEqual([true, isTold, 'terms_conditions'])
})
