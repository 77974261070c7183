/*
 * Checks the two pure functions at either end of the trip: the address that leads to the portal
 * and the one that leads back.
 */
import { expect, test } from 'vitest'
import { returnAddress } from './connect'
import { requestAddress } from './requestAddress'

test('the portal gets its own parameters, the state, then the way back with its slashes', () => {
  const { address, returnTo } = requestAddress(
    'https://portal.test/link?scope=read&redirect_uri=https://api.test/back', 'https://app.test/#/labs/?tab=1&place=Boise%2C%20ID&isMyChartEnabled=true', 'secret', 'es')
  // The server gets the page without its query; `tab` and `place` survive only in `returnTo`.
  const state = encodeURIComponent(JSON.stringify({ auth_token: 'secret', url: 'https://app.test/#/labs/?hasMyChartRedirectUrl=true' }))
  // `redirect_uri` moves behind the state, its colon encoded but its slashes plain.
  expect(address).toBe(`https://portal.test/link?scope=read&state=${state}&redirect_uri=https%3A//api.test/back&lang=es`)
  expect(returnTo).toBe('https://app.test/#/labs/?tab=1&place=Boise%2C%20ID')
})

// Columns: address being loaded, address kept before leaving, expected target.
test.each([
  ['to the page that was left', 'https://app.test/#/x/?hasMyChartRedirectUrl=true', 'https://app.test/#/labs/?tab=1', 'https://app.test/#/labs/?tab=1&refresh=true'],
  ['with the portal\'s error', 'https://app.test/#/x/?hasMyChartRedirectUrl=true&myChartError=e', 'https://app.test/#/labs/', 'https://app.test/#/labs/?refresh=true&myChartError=e'],
  ['to where it landed when nothing was kept', 'https://app.test/#/x/', '', 'https://app.test/#/x/?refresh=true'],
])('on the phone the return leads %s', (_, loading, stored, target) => expect(returnAddress(loading, stored)).toBe(target))
