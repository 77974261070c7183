/*
 * The failing handler subscribes first, so `other` gets the data only if `publish` carries on
 * after the error.
 */
import { expect, test, vi } from 'vitest'
import { publish, subscribe } from './messageBus'

test('a view that fails keeps no other from hearing', () => {
  vi.spyOn(console, 'error').mockReturnValue(undefined)
  const other = vi.fn()
  subscribe('auth_token', () => { throw new Error('of the view') })
  subscribe('auth_token', other)
  publish('auth_token', 'x')
  expect(other).toHaveBeenCalledExactlyOnceWith('x')
})
