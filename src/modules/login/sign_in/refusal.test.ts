/*
 * Checks that an unclaimed e-mail leads to its own page only if the sign-in named an address, and
 * otherwise gives no page.
 */
import { expect, test } from 'vitest'
import '@/services'
import { stateAfterRefusal } from './refusal'

test.each([
  ['opens its page', 'ada@sample.test', 'email_unclaimed'],
  ['stays where it is told when a link has signed in, which names no address', undefined, undefined],
])('an unclaimed e-mail %s', (_, username, state) => {
  const context = { rememberMe: false, setupTouchId: false }
  expect(stateAfterRefusal({ email_unclaimed: ['Not claimed yet.'] }, { username }, context)?.state).toBe(state)
})
