/*
 * Checks what `maskAddress` hides and leaves readable in addresses, and that `maskWithin` applies
 * it throughout a nested record. The order matters: one address is masked before any route is
 * registered, the others afterwards.
 */
import { expect, test } from 'vitest'
import { registerStates } from '../router'
import { maskAddress, maskWithin } from './maskAddress'

/**
 * Must run before `registerStates`: once routes with a token are found, their patterns are kept
 * and the general one for whole paths is no longer used.
 */
const beforeTheRoutes = maskAddress('/#/reset/Mg/s3cret/?page=2')
registerStates([
  { name: 'jwt_login', url: '/login/jwt/{token}/?next' },
  { name: 'two_step_login', url: '/login/{uid}/{token}/?next&params' },
  { name: 'email_update_verify', url: '/update/email/{uid}/{token}/?params' },
  { name: 'labs', url: '/labs/?params' },
])

// For `/#/login/Mg/s3cret`, the route's pattern keeps `#/login/` and one segment, here "Mg", and
// masks the text up to the next slash, `?`, `#` or space. Among parameters, `labId` passes by its
// ending, `tab` by its name and `isEdit` by its value "true", while `search` is masked.
test.each([
  ['a sign-in link', 'https://app.test/#/login/jwt/s3cret/?next=labs', 'https://app.test/#/login/jwt/***/?next=labs'],
  ['a link with the member\'s id', '/#/update/email/Mg/s3cret/', '/#/update/email/Mg/***/'],
  ['a link without its final slash', '/#/login/Mg/s3cret', '/#/login/Mg/***'],
  ['what a member searches, and the way back', '/#/labs/?search=iron&labId=7&tab=2&isEdit=true&params=%257B%2522back',
    '/#/labs/?search=***&labId=7&tab=2&isEdit=true&params=***'],
  ['an outside answer', 'https://app.test/?code=s3cret&state=x#/labs/', 'https://app.test/?code=***&state=***#/labs/'],
  ['an insurer\'s answer', '/#/callback/x#access_token=s3cret&scope=a', '/#/callback/x#access_token=***&scope=***'],
  ['an address in a message', 'GET /x/?token=s3cret&page=2 failed with 500', 'GET /x/?token=***&page=2 failed with 500'],
  ['a call that hands on the link\'s token', '/v1.1/api/member/profile/update-email/Mg/s3cret/verify/',
    '/v1.1/api/member/profile/update-email/Mg/***/verify/'],
  ['a picture of a medicine', 'https://app.test/pictures/Lisinopril%2010%20mg.png?size=2', 'https://app.test/pictures/***.png?size=***'],
  ['a document that failed', 'GET /documents/7/MRI.scan.pdf failed', 'GET /documents/7/***.pdf failed'],
  ['what comes with the app', 'https://app.test/assets/index-4f.js /images/doctor.png', 'https://app.test/assets/index-4f.js /images/doctor.png'],
])('%s', (_, address, masked) => {
  expect(maskAddress(address)).toBe(masked)
})

test('hides whole paths until the routes are there', () => {
  // The page number survives because the general pattern stops at the question mark.
  expect(beforeTheRoutes).toBe('/#/***?page=2')
})

test('reaches every text of a record', () => {
  const event = { url: '/#/login/Mg/s3cret/', steps: [{ data: { to: '/#/?token=s3cret', status: 200 } }], none: null }
  // The record itself is changed, so `event` is compared afterwards; the number and the null must
  // come through untouched.
  maskWithin(event)
  expect(event).toEqual({ url: '/#/login/Mg/***/', steps: [{ data: { to: '/#/?token=***', status: 200 } }], none: null })
})
