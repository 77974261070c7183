/*
 * Checks where `openAddress` opens an address in a browser, outside the phone app. A row sets
 * whether a press is still active and what `window.open` returns, where null means that the
 * browser refuses. In every row the address opens somewhere, so the result is true.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '../orvia'
import { openAddress } from './openAddress'

test.each([
  ['somebody has just pressed for', true, { opener: window }, 'a new window'],
  ['a press had to wait for, where that refuses the window', true, null, 'this one'],
  ['nobody has pressed for', false, { opener: window }, 'this one'],
  ['a telephone dials', true, { opener: window }, 'this one', '_self'],
])('what %s opens in its place, and none has a hold on this page', async (_, isActive, view, place, target?: string) => {
  Orvia.service('deviceService', () => ({ isMobileApp: false }) as never)
  vi.stubGlobal('navigator', { userActivation: { isActive } })
  const clear = vi.fn()
  vi.spyOn(window, 'open').mockReturnValue(view && Object.assign(view, { sessionStorage: { clear } }) as never)
  const here = vi.spyOn(location, 'assign').mockReturnValue()
  expect(openAddress('https://a.test/', target)).toBe(true)
  // Leaving this page may first wait for a running transition. A new window counts once its
  // `opener` is null.
  await vi.waitFor(() => expect(here.mock.calls.length ? 'this one' : view?.opener === null && 'a new window').toBe(place))
  // The new window doesn't keep its copy of half-filled forms.
  expect(clear.mock.calls.length).toBe(place === 'a new window' ? 1 : 0)
  vi.restoreAllMocks()
})
