/*
 * Writes values through `inBrowser`, `inTab` and `appStorage`, lets `forgetMember` or
 * `forgetLastSession` remove some, and compares the keys that remain in cookies and both storages.
 * Several tests play a reload with `vi.resetModules()`: modules imported afterwards start with
 * empty memory, while the browser's storage keeps its values and their `owner:` marks. The static
 * imports still hold the first set of modules, so a test has to call the functions of the set it
 * means.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { Orvia } from '../orvia'
import './appStorage'
import { forgetMember } from './forgetWithMember'
import { belongTo } from './owners'
import { inBrowser, inTab } from './stored'
import { claimTab, forgetLastSession } from './tab'

const { appStorage } = Orvia.services
const cookies = () => document.cookie.split('; ').filter(Boolean).map((cookie) => cookie.split('=')[0]!)
const left = () => [...cookies(), ...Object.keys(localStorage), ...Object.keys(sessionStorage)]
  .filter((key) => !key.startsWith('owner:')).sort()

beforeEach(() => {
  for (const key of cookies()) appStorage.remove(key)
  localStorage.clear()
  sessionStorage.clear()
})

test.each<[string, unknown, string]>([
  ['a record', { name: 'Zoë', list: [1, null] }, '{"name":"Zoë","list":[1,null]}'],
  ['a mark', true, 'true'],
  ['a text, which others read, too', 'es-pendra', 'es-pendra'],
  ['a text that reads like a number', '123', '"123"'],
])('%s comes back as it was written', (_, value, written) => {
  const stored = inBrowser('key')
  expect(stored.get()).toBeUndefined()
  stored.set(value)
  expect([stored.get(), localStorage.getItem('key')]).toEqual([value, written])
  stored.remove()
  expect(stored.get()).toBeUndefined()
})

describe('what is stored goes with its owner', () => {
  function store() {
    inBrowser('relatives').set(['Ben'])
    inTab('draft').set({ pain: 3 })
    appStorage.set('source_count', 2)
    inBrowser('ownEmail', 'signedIn').set('alma@sample.test')
    belongTo('signedIn', 'auth_token')
    appStorage.set('auth_token', 't')
    inBrowser('page', 'visitor').set(3)
    inBrowser('language', 'device').set('es')
    localStorage.setItem('mp_outside', '{}')
    sessionStorage.setItem('outside', '1')
    document.cookie = '_outside=1; path=/'
  }
  // `language` stays like the values from outside: `mark` writes no mark for `device`, so
  // `forgetStored` finds none of the four.
  const ofOthers = ['_outside', 'language', 'mp_outside', 'outside']
  const ofSignedIn = ['auth_token', 'ownEmail']

  // At a hand-over `ownEmail` goes but `auth_token` stays, though both are the signed-in member's:
  // `forgetMember` passes the token's key as `replaced`.
  test.each([
    ['switch', [...ofOthers, ...ofSignedIn, 'page']], ['hand-over', [...ofOthers, 'auth_token', 'page']], ['expiry', [...ofOthers, 'page']],
    ['sign-out', ofOthers],
  ] as const)('at a %s, also after a reload, when most owners are not there yet', async (occasion, stays) => {
    store()
    vi.resetModules()
    const afterReload = await import('./forgetWithMember')
    await import('./appStorage')
    afterReload.forgetMember(occasion)
    expect(left()).toEqual([...stays].sort())
  })

  test('whoever writes it again', async () => {
    store()
    vi.resetModules()
    const { Orvia: later } = await import('../orvia')
    await import('./appStorage')
    // If the new modules haven't declared this key, `mark` takes `signedIn` from the mark stored
    // before. Falling back to `member` would let the switch remove the token.
    later.services.appStorage.set('auth_token', 'u')
    forgetMember('switch')
    expect(left()).toContain('auth_token')
  })

  test('as far as it is known, when it was stored before anybody noted whose it is', () => {
    // This only declares the key. The next line writes past `mark`, so `forgetStored` has just the
    // declaration to find the value by.
    inBrowser('relatives')
    localStorage.setItem('relatives', '["Ben"]')
    forgetMember('expiry')
    expect(left()).toEqual([])
  })
})

// For `ben`, `forgetTab` clears this tab alone: alma's `draft` goes, `relatives` stays in
// `localStorage`, and `claimTab` writes `user` and `last_open` anew.
test.each([
  ['nobody is signed in any more', undefined, ['language', 'last_open']],
  ['the same member is', 'alma', ['auth_token', 'draft', 'language', 'last_open', 'relatives', 'user', 'user_info']],
  ['another tab has gone on with the next one', 'ben', ['auth_token', 'language', 'last_open', 'relatives', 'user', 'user_info']],
])('when the app starts and %s', async (_, uuid, stays) => {
  claimTab('alma')
  inTab('draft').set({ pain: 3 })
  inBrowser('relatives').set(['Ben'])
  inBrowser('language', 'device').set('es')
  if (uuid) {
    appStorage.set('auth_token', 't')
    appStorage.set('user_info', { uuid })
  }
  vi.resetModules()
  await import('./appStorage')
  const afterReload = await import('./tab')
  afterReload.forgetLastSession()
  expect(left()).toEqual(stays)
})

test.each([['a page of the last member\'s', { since: 1 }, '#/dashboard/'], ['a link, which nobody has seen yet', null, '#/kinfold-switch/cora/']])(
  'where another tab has gone on with the next member and this one begins with %s, %o leads to %s', (_, entry, page) => {
    claimTab('alma')
    appStorage.set('auth_token', 't')
    appStorage.set('user_info', { uuid: 'ben' })
    // The tab was claimed for `alma` in both cases, so only the history entry decides whether the
    // address is replaced.
    history.replaceState(entry, '', '#/kinfold-switch/cora/')
    forgetLastSession()
    expect(location.hash).toBe(page)
  })
