/*
 * Checks how `MixPanel` behaves around a library that arrives late: calls are queued, dropped when
 * analytics is off, and super properties are merged. The lazily imported module is replaced by a
 * fake whose `start` returns `library`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { configConstant } from '../environment'
import { MixPanel } from './mixPanel'

/**
 * `vi.mock` is moved above the imports, so its factory can only use values created by
 * `vi.hoisted`.
 */
const { library, start } = vi.hoisted(() => {
  const library = { track: vi.fn(), register: vi.fn(), people: { set: vi.fn() } }
  return { library, start: vi.fn(() => library) }
})
vi.mock('./late/mixpanel', () => ({ start }))

const settled = () => new Promise((resolve) => { setTimeout(resolve, 20) })
beforeEach(() => {
  vi.clearAllMocks()
  localStorage.clear()
  Object.assign(configConstant, { MIXPANEL_KEY: 'key' })
})

test('what comes before the library follows in order once it is there', async () => {
  const mixPanel = new MixPanel()
  for (const name of ['first', 'second', 'third']) mixPanel.track(name)
  await settled()
  expect(library.track.mock.calls.map(([name]) => name)).toEqual(['first', 'second', 'third'])
  expect(start).toHaveBeenCalledOnce()
})

test('without a key, or switched off, nothing is fetched and nobody waits', async () => {
  const switchedOff = new MixPanel()
  // Queued while analytics is still on. It is dropped because `#use` checks `isOn` again when the
  // library arrives.
  switchedOff.track('too early')
  switchedOff.disable()
  Object.assign(configConstant, { MIXPANEL_KEY: '' })
  const done = vi.fn()
  for (const mixPanel of [switchedOff, new MixPanel()]) {
    mixPanel.track('Opened')
    mixPanel.people.set('member_id', 7, done)
  }
  await settled()
  expect(done).toHaveBeenCalledTimes(2)
  expect(library.track).not.toHaveBeenCalled()
})

test('later properties win, in this run and in what is kept for the next', async () => {
  localStorage.setItem('analyticsSuperProps', '{"client":"Velmont","guest_user":true}')
  const mixPanel = new MixPanel()
  mixPanel.addSuperProperties({ guest_user: true })
  mixPanel.addSuperProperties({ guest_user: false })
  // `addSuperProperties` only updates memory and storage; this call passes the result on. `client`
  // is missing from it because stored properties aren't read into a new instance.
  mixPanel.registerBasicSuperProperties()
  await settled()
  expect(library.register).toHaveBeenCalledWith({ guest_user: false })
  expect(JSON.parse(localStorage.getItem('analyticsSuperProps')!)).toEqual({ client: 'Velmont', guest_user: false })
})
