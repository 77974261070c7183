/*
 * Tests the portal's parts together: opening a tile, connecting, returning, the cookies and the
 * import notice. The services are real, but their requests and the navigation are replaced by
 * spies, and dialogs are read from `modalService.stack` instead of the screen. The spies and the
 * root scope are shared by the tests, so a test that changes a lasting answer sets it back.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import '@/core/native/inAppBrowserService'
import { Orvia } from '@/core/orvia'
import { registerStates, router } from '@/core/router'
import { provideFiles } from '@/core/screens'
import { forgetMember } from '@/core/storage/forgetWithMember'
import { encodeParams } from '@/core/wayBack'
import '@/modules/kinfold/kinfoldAlertFactory'
import '@/services'
import { behaviours } from '@/shared/behaviours'
import ImportNotice from '@/shared/portal_notice/import_notice.vue'
import { openConnectMychartModal } from './connectDialog'
import './myChartUtils'
import { MyChartCtrl } from './MyChartCtrl'
import MyChartDataTile from './tiles/my_chart_data_tile.vue'
import './tiles/myChartTileEventService'
import './tiles/myChartTileService'
import { openTileOnPhone } from './tiles/openTileOnPhone'

const {
  appStorage, dynamicSettingsService, inAppBrowserService, kinfoldAlertFactory, kinfoldService, modalService, myChartTileService: tile, myChartUtils, profileService,
} = Orvia.services
vi.spyOn(profileService, 'getProfile').mockResolvedValue({} as never)
vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({} as never)
vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({} as never)
// Sets the flag only when asked, like a setting that loads after the member's return. This shows
// whether a dialog waits for it.
vi.spyOn(dynamicSettingsService, 'clientConfigurations').mockImplementation(async () => {
  Orvia.rootScope.liveChatDisabled = true
  return {} as never
})
// Dialogs get an empty template and no controller, so the tests see what was passed to them, not
// what they draw.
provideFiles({ template: () => async () => ({ default: {} }), controller: () => undefined })
const refresh = vi.spyOn(profileService, 'myChartRefreshAccessToken')
/**
 * Replaces the method on the service only. The function imported from `connectDialog` stays real,
 * and a later test calls it.
 */
const connect = vi.spyOn(myChartUtils, 'openConnectMychartModal').mockResolvedValue()
const goBack = vi.spyOn(router.stateService, 'go').mockImplementation(vi.fn())
// Vitest lifts this above the imports, so the modules under test get the replacement too.
vi.mock('@/core/leadOn', () => ({ leadOn: vi.fn() }))
registerStates([{ name: 'labs', url: '/labs/?tab' }])

/**
 * Without a time zone, as `isMyChartAccessTokenExpired` expects it.
 */
const EXPIRED = '2020-01-01T00:00:00'
// Forgets the calls but keeps the answers given above, so each test counts from zero.
beforeEach(() => vi.clearAllMocks())

/**
 * `all` is what varies; reading stays allowed.
 */
const setRight = (all: boolean) => { Orvia.rootScope.kinfoldSectionPermissions = { doctors: { all, read: true } } as never }
setRight(true)

// Each row changes a page that would open its tile: first the page's parameters, then the link's
// fields, then the one outcome expected. The last value, true if left out, says whether the acting
// member may connect the portal.
test.each<[string, object, object, 'back' | 'connect' | 'tile', mayConnect?: boolean]>([
  ['the portal’s error', { myChartError: '{}' }, {}, 'back'],
  ['no key of a page', { iframeKey: undefined }, {}, 'back'],
  ['a page that the member has no access to', { tileState: 'letters' }, {}, 'back'],
  ['an account that isn’t linked', {}, { access_token: undefined }, 'connect'],
  ['a token that can’t be renewed', {}, { access_token_expiry: EXPIRED }, 'connect'],
  ['a linked account', {}, {}, 'tile'],
  ['one that isn’t linked, for whom the acting member has no right to do it', {}, { access_token: undefined }, 'back', false],
  ['one that is', {}, {}, 'tile', false],
])('with %s', async (_, params, link, outcome, mayConnect = true) => {
  setRight(mayConnect)
  // Renewing fails in each row, so an expired token has to end in `connect`.
  refresh.mockRejectedValue(new Error())
  // The row's fields come last, so an `access_token` of undefined overrides the default "t" and
  // means "not linked".
  Object.assign(Orvia.rootScope, {
    mychartAllowedDataTiles: { messages: true }, externalServiceIdDict: { mychart: { access_token: 't', ...link } },
  })
  router.globals.params = { params: encodeParams({ back: 'labs', params: { tab: 1 } }) } as never
  MyChartCtrl(Orvia.services, { params: { tileState: 'messages', iframeKey: 'e938', ...params } })
  const ways = { back: goBack, connect, tile: vi.mocked(leadOn) }
  // The controller's work isn't awaited here, so the check repeats until the expected way was
  // taken.
  await vi.waitFor(() => expect(ways[outcome]).toHaveBeenCalledOnce())
  // None of the other ways may have been taken as well.
  expect(Object.values(ways).filter(({ mock }) => mock.calls.length)).toEqual([ways[outcome]])
  // The way back arrives decoded, with `tab` still the number 1.
  if (outcome === 'connect') expect(connect.mock.calls[0]![0]).toMatchObject({ state: 'labs', stateParams: { params: { tab: 1 } } })
  if (outcome === 'tile') expect(leadOn).toHaveBeenCalledWith('messages', expect.anything())
})

test('who gives up is back on the page that wanted the portal, as it was', async () => {
  setRight(true)
  // Not awaited: the promise settles only when the dialog closes, which happens further down.
  void openConnectMychartModal({ state: 'labs', stateParams: { params: { tab: 1 } } })
  await flushPromises()
  // The reason matters, since a dismissal without one would not lead back.
  modalService.stack.at(-1)!.instance.dismiss('x')
  await flushPromises()
  expect(goBack).toHaveBeenCalledWith('labs', { tab: 1 }, expect.anything())
})

test('on the phone each return from the portal has the last word', async () => {
  // Keeps `lookForNewMember` from running.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  // Plays one return from the portal and gives the headings of the dialogs open afterwards.
  const comeBack = async (error = '') => {
    myChartUtils.handleMyChartErrorRedirection(`https://app.test/#/labs/?refresh=true${error}`)
    await flushPromises()
    return modalService.stack.map(({ options }) => (options.resolve as { heading: string }).heading)
  }
  const refused = `&myChartError=${JSON.stringify({ demographic_error: true })}`
  // The returns run one after the other. One heading each time, not two after the second, shows
  // that a new return closes the earlier dialog.
  expect([await comeBack(refused), await comeBack(refused)]).toEqual([['Your account couldn’t be verified'], ['Your account couldn’t be verified']])
  // No chat is offered, although the setting for the chat only loads after the member's return.
  expect(modalService.stack[0]!.options.resolve).toMatchObject({ buttons: [{ text: 'Connect to MyChart' }] })
  // A return without an error closes the refusal and opens nothing in its place.
  expect(await comeBack()).toEqual([])
  vi.useRealTimers()
})

// The first look comes after 1 second, the next ones 15 seconds apart until 300 have been waited:
// 300 / 15 = 20, plus the first, makes 21. In the second row the third answer holds two members,
// which ends the search and starts the check for duplicates.
test.each([
  ['for five minutes', Infinity, 21, 0],
  ['until somebody has come to the family', 3, 3, 1],
])('after the portal the app looks for new members %s', async (_, comesWith, asked, told) => {
  vi.useFakeTimers()
  // Without a token the search would stop before its first request.
  appStorage.set('auth_token', 't')
  const members = vi.spyOn(kinfoldService, 'refreshKinfoldSwitchChoices')
    .mockImplementation(async () => Array(members.mock.calls.length < comesWith ? 1 : 2).fill({}) as never)
  const alert = vi.spyOn(kinfoldAlertFactory, 'checkAndShowKfDuplicateAlertModal').mockResolvedValue()
  const forget = vi.spyOn(kinfoldService, 'clearKinfoldPromises')
  myChartUtils.handleMyChartErrorRedirection('https://app.test/#/labs/')
  // Ten minutes, well past the last look at 301 seconds, to show that the search really ends.
  await vi.advanceTimersByTimeAsync(600_000)
  expect([members.mock.calls.length, alert.mock.calls.length]).toEqual([asked, told])
  expect(forget.mock.invocationCallOrder[0], 'an open page of the family reads its lists anew').toBeLessThan(members.mock.invocationCallOrder[0]!)
  vi.useRealTimers()
})

test('the portal reads its cookies as they stand, and another member’s session there ends first', () => {
  expect(tile.shouldLogout('204')).toBe(true)
  // The semicolon and the space must be encoded, or the rest would be read as an attribute of the
  // cookie. The other special characters have to stay as they are.
  tile.setSSOToken('a+b%/c==; path=/elsewhere')
  // The platform may send the id as a number.
  tile.setRelationshipId(204 as never)
  tile.setSSOCookies()
  expect(document.cookie).toContain('ssotoken=a+b%/c==%3B%20path=/elsewhere')
  // "20" shows that ids are compared whole, not by their beginning. An empty id counts as another
  // member.
  expect([tile.shouldLogout('204'), tile.shouldLogout('20'), tile.shouldLogout('')]).toEqual([false, true, true])
  forgetMember('sign-out')
  expect(document.cookie).not.toMatch(/ssotoken|relationshipid/)
})

test('while the portal’s address could not be asked for, no page of it opens, and members can try again', async () => {
  // The failure comes as a resolved answer with a status, not as a rejection.
  vi.mocked(dynamicSettingsService.clientFeatures).mockResolvedValue({ status: 500 })
  const page = mount(MyChartDataTile, { props: { tileMode: 'messages' }, global: { mocks: { $t: (text: string) => text }, plugins: [behaviours] } })
  await flushPromises()
  expect(page.text()).toContain('Try Again')

  // A linked account with a token, so that only the address is lacking.
  Orvia.rootScope.externalServiceIdDict = { mychart: { access_token: 't', wpr_id: 'w' } } as never
  const open = vi.spyOn(inAppBrowserService, 'openInAppWindow')
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  await openTileOnPhone('symptomchecker')
  expect(open).not.toHaveBeenCalled()
  expect(modalService.stack.at(-1)!.options.resolve).toMatchObject({ heading: 'An unexpected error occurred' })
  // Clearing the mocks keeps their answers, so the failure would otherwise reach the next test.
  vi.mocked(dynamicSettingsService.clientFeatures).mockResolvedValue({})
})

test('members hear that their records are on the way, even when the profile comes later than the page', async () => {
  const { APP_PORTAL } = window.THEME_CONSTANTS
  window.THEME_CONSTANTS.APP_PORTAL = OV_CONSTANTS.THEME_NAME.BROOKHALE
  // The profile hasn't come yet, so the notice must stay empty at first.
  Orvia.rootScope.externalServiceIdDict = undefined
  vi.mocked(dynamicSettingsService.memberDynamicSettings).mockResolvedValueOnce({ is_mychart_integration_enabled: true } as never)
  const notice = mount(ImportNotice, { global: { mocks: { $t: (text: string) => text, $rootScope: Orvia.rootScope }, plugins: [behaviours] } })
  await flushPromises()
  expect(notice.text()).toBe('')
  // Now the link arrives. The mounted notice has to follow without being mounted again.
  Orvia.rootScope.externalServiceIdDict = { mychart: { access_token: 't' } } as never
  await flushPromises()
  expect(notice.text()).toContain('We’re working to import more')
  window.THEME_CONSTANTS.APP_PORTAL = APP_PORTAL
})
