import { beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '../../orvia'
import { registerStates, router } from '../../router'
import { pressBack } from './backButton'
import { checkSession } from './resume'

const done: string[] = []
const note = (what: string) => () => { done.push(what) }
const stack: object[] = []
const session = { token: '' }
const logout = vi.fn()
const stand = (name: string, service: object) => Orvia.service(name as never, () => service as never)
stand('modalService', { stack, dismissTop: note('close the dialog'), dismissAll: note('close all dialogs') })
stand('commonUtils', {
  genericInfoModal: note('ask before the exit'),
  encodeParams: (params: object) => encodeURIComponent(JSON.stringify(params)),
})
stand('appStorage', { get: () => session.token })
stand('accountsService', { logout })
vi.spyOn(history, 'back').mockImplementation(note('go back'))

registerStates(['login', 'dashboard', 'allergies', 'privacy_policy']
  .map((name) => ({ name, url: `/${name}/?page&search` })))
const shell = { app: { exit: note('exit'), openSettings: async () => {} } }

beforeEach(() => {
  done.length = stack.length = 0
  Orvia.rootScope.isAppFreezeModalOpened = false
  logout.mockClear()
})

test.each<[string, string, object, { dialog?: boolean, frozen?: boolean }, string[]]>([
  ['on sign-in', 'login', {}, {}, ['exit']],
  ['on the first page of sign-in', 'login', { page: '1' }, {}, ['exit']],
  ['on its second page', 'login', { page: '2' }, {}, ['go back']],
  ['on the dashboard', 'dashboard', {}, {}, ['ask before the exit']],
  ['on any other screen', 'allergies', {}, {}, ['go back']],
  ['over a dialog', 'dashboard', {}, { dialog: true }, ['close the dialog']],
  ['while the app is frozen', 'dashboard', {}, { dialog: true, frozen: true }, []],
])('the back button %s', async (_, state, params, { dialog = false, frozen = false }, expected) => {
  await router.stateService.go(state, { page: undefined, ...params })
  if (dialog) stack.push({})
  Orvia.rootScope.isAppFreezeModalOpened = frozen
  pressBack(shell)
  expect(done).toEqual(expected)
})

test.each([
  ['a session that ended', 'allergies', '', true],
  ['a running session', 'allergies', 't', false],
  ['a screen for everybody', 'privacy_policy', '', false],
])('coming back to %s', async (_, state, token, endsSession) => {
  await router.stateService.go(state, { search: 'pollen', page: undefined })
  session.token = token
  checkSession()
  const wayBack = { next: state, params: expect.stringContaining('pollen') }
  expect(logout.mock.calls).toEqual(endsSession ? [[true, true, wayBack]] : [])
  expect(done).toEqual(endsSession ? ['close all dialogs'] : [])
})
