/*
 * Checks the back button, the return to the app and its launch by a reminder against the real
 * router, with faked services around it. The fakes note their calls in `done`, and read the open
 * dialogs from `stack` and the sign-in from `session`, which the tests change directly.
 * `beforeEach` empties `done` and `stack` and resets the flags on `rootScope`, as these outlive a
 * test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { backBySteps } from '../../backBySteps'
import { setOut } from '../../guard/wantedPage'
import { Orvia } from '../../orvia'
import { registerStates, router } from '../../router'
import { forgetStored } from '../../storage/owners'
import { reminderRoute } from '../pushNotificationService'
import { pressBack } from './backButton'
import { openWhatNotificationNames } from './notificationLaunch'
import { checkSession } from './resume'

const done: string[] = []
const note = (what: string) => () => { done.push(what) }
const stack: object[] = []
const session = { token: '' }
const logout = vi.fn()
/**
 * Registers a fake under a service's name. The casts allow it to have just the members that the
 * tests need.
 */
const stand = (name: string, service: object) => Orvia.service(name as never, () => service as never)
stand('modalService', { stack, leaveTop: note('leave the dialog'), dismissAll: note('close all dialogs') })
stand('commonUtils', {
  genericInfoModal: note('ask before the exit'),
  // Keeps the parameters as text, so that a test can look for "pollen" in them.
  encodeParams: (params: object) => encodeURIComponent(JSON.stringify(params)),
})
stand('appStorage', { get: () => session.token, remove() {} })
stand('accountsService', { logout })
stand('Divurodarez', { headers: { authorization: 'Token t' } })
// Stays in place for the whole file, so Back never really moves the test's browser.
vi.spyOn(history, 'back').mockImplementation(note('go back'))

// The addresses declare `page` and `search`, as the tests pass both to the router.
registerStates(['login', 'dashboard', 'allergies', 'privacy_policy']
  .map((name) => ({ name, url: `/${name}/?page&search` })))
const shell = { app: { exit: note('exit'), openSettings: async () => {} } }

beforeEach(() => {
  // Empties the arrays in place, because the faked dialog service holds this same `stack`.
  done.length = stack.length = 0
  Object.assign(Orvia.rootScope, { isAppFreezeModalOpened: false, hasSessionEnded: false })
  logout.mockClear()
})

// The last rows show the order of precedence: an open dialog or menu takes the press before the
// route is looked at, and a frozen app ignores it even with a dialog open.
test.each<[string, string, object, { dialog?: boolean, frozen?: boolean, menu?: boolean }, string[]]>([
  ['on sign-in', 'login', {}, {}, ['exit']],
  ['on the first page of sign-in', 'login', { page: '1' }, {}, ['exit']],
  ['on its second page', 'login', { page: '2' }, {}, ['go back']],
  ['on the dashboard', 'dashboard', {}, {}, ['ask before the exit']],
  ['on any other screen', 'allergies', {}, {}, ['go back']],
  ['over a dialog', 'dashboard', {}, { dialog: true }, ['leave the dialog']],
  ['over the menu, which closes', 'allergies', {}, { menu: true }, []],
  ['while the app is frozen', 'dashboard', {}, { dialog: true, frozen: true }, []],
])('the back button %s', async (_, state, params, { dialog = false, frozen = false, menu = false }, expected) => {
  // Starts without the page number of the row before, unless the row gives its own.
  await router.stateService.go(state, { page: undefined, ...params })
  if (dialog) stack.push({})
  Object.assign(Orvia.rootScope, { isAppFreezeModalOpened: frozen, toggle: menu })
  pressBack(shell)
  // The menu is closed at the end of every row. In the row that opened it, that is all the press
  // does.
  expect([done, Orvia.rootScope.toggle]).toEqual([expected, false])
})

test('the back button first closes the list that a field of a dialog has opened', () => {
  document.body.innerHTML = '<div class="picker"></div>'
  const list = document.querySelector('.picker')!
  // The list closes on Escape and nothing else, so it disappears only if the back button reaches
  // it as that key.
  list.addEventListener('keydown', (event) => { if ((event as KeyboardEvent).key === 'Escape') list.remove() })
  stack.push({})
  pressBack(shell)
  expect([done, list.isConnected]).toEqual([[], false])
  // With the list gone, the second press gets through to the dialog.
  pressBack(shell)
  expect(done).toEqual(['leave the dialog'])
})

test('the back button leads through the steps of a dialog before it leaves that', () => {
  const dialog = {}
  let step = 2
  const scope = effectScope()
  // Steps belong to the dialog whose `instance` is on the stack. From step 2 the first press leads
  // to step 1; there the first function returns true, so the second press leaves the dialog and
  // the step stays 1.
  scope.run(() => backBySteps(() => step === 1, () => { step-- }, dialog))
  stack.push({ instance: dialog })
  pressBack(shell)
  expect([step, done]).toEqual([1, []])
  pressBack(shell)
  expect([step, done]).toEqual([1, ['leave the dialog']])
  scope.stop()
})

// An empty token means that the session has ended. `next` is the page handed to the sign-out, and
// undefined means that nobody is signed out.
test.each([
  ['a session that ended', 'allergies', '', 'allergies'],
  ['one that ended, by a message that is on its way to its page', 'allergies', '', 'dashboard'],
  ['one that ended, by a message while a form still asks whether to leave it', 'allergies', '', 'dashboard', true],
  ['a running session', 'allergies', 't', undefined],
  ['a screen for everybody', 'privacy_policy', '', undefined],
])('coming back to %s', async (_, state, token, next, isAsked = false) => {
  await router.stateService.go(state, { page: undefined })
  // The address already names the next page while the router is still on the old one. `setOut`
  // gets the old one as well, so "dashboard" can come from the address alone.
  if (isAsked) location.hash = `#/${next}/?search=pollen`
  setOut(isAsked ? state : next ?? state, { search: 'pollen' })
  session.token = token
  checkSession()
  // The search has to be handed over with the page, so the parameters must contain "pollen".
  expect(logout.mock.calls).toEqual(next ? [[true, true, { next, params: expect.stringContaining('pollen') }]] : [])
  expect([done, Orvia.rootScope.hasSessionEnded]).toEqual([next ? ['close all dialogs'] : [], !!next])
})

test('the reminder of an arrival opens its place, though the phone has closed the app meanwhile', () => {
  vi.useFakeTimers()
  const trackEvent = vi.fn()
  stand('mixPanelService', { trackEvent })
  reminderRoute.set('/place/7/')
  // Each start of the app removes the last session's values. The stored page has to survive that.
  forgetStored('signedIn')
  // Three launches: "dismiss" opens nothing and keeps the route, the first "click" opens and
  // removes it, and the second finds none. So the event is tracked once.
  for (const action of ['dismiss', 'click', 'click']) {
    openWhatNotificationNames({ localNotifications: { launchDetails: { id: 1, action } } } as never)
    // Runs the delay of one second after which the page opens.
    vi.advanceTimersByTime(1_000)
  }
  vi.useRealTimers()
  expect([location.hash, trackEvent.mock.calls.length]).toEqual(['#/place/7/', 1])
})
