/*
 * Tests that a container starts with its first known event and that one without an id is ignored;
 * the replaced `append` keeps scripts from loading.
 */
import { expect, test, vi } from 'vitest'
import { GoogleTagManager } from './googleTagManager'

test('conversions go to the containers that know them, and nothing is fetched before the first', () => {
  const append = vi.spyOn(document.head, 'append').mockImplementation(() => {})
  const manager = new GoogleTagManager()
  manager.init([
    { gaKey: 'GTM-1', eventMap: [{ key: 'booked', value: 'care_booked' }] },
    { gaKey: '', eventMap: [{ key: 'booked', value: 'not set up' }] },
  ])
  manager.trackEvent('unknown')
  expect(append).not.toHaveBeenCalled()

  manager.trackEvent('booked')
  manager.trackEvent('booked')
  expect(append).toHaveBeenCalledOnce()
  expect((append.mock.calls[0]![0] as HTMLScriptElement).src).toContain('?id=GTM-1')
  // The start entry comes once and before both events, although the same event was tracked twice.
  expect(window.dataLayer).toMatchObject([{ event: 'gtm.js' }, { event: 'care_booked' }, { event: 'care_booked' }])
})
