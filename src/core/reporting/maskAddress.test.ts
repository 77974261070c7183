import { expect, test } from 'vitest'
import { registerStates } from '../router'
import { maskAddress, maskWithin } from './maskAddress'

registerStates([
  { name: 'jwt_login', url: '/login/jwt/{token}/?next' },
  { name: 'two_step_login', url: '/login/{uid}/{token}/?next&params' },
  { name: 'email_update_verify', url: '/update/email/{uid}/{token}/?params' },
  { name: 'labs', url: '/labs/?params' },
])

const inAddress = (record: unknown) => encodeURIComponent(JSON.stringify(record))
// The router encodes what the way back had encoded already.
const twice = (record: unknown) => encodeURIComponent(inAddress(record))

test.each([
  ['a sign-in link', 'https://app.test/#/login/jwt/s3cret/?next=labs', 'https://app.test/#/login/jwt/***/?next=labs'],
  ['a link with the member\'s id', '/#/update/email/Mg/s3cret/', '/#/update/email/Mg/***/'],
  ['a link without its final slash', '/#/login/Mg/s3cret', '/#/login/Mg/***'],
  ['keys of the query', '/#/?loginData=s3cret&uid=Mg&jwtToken=s3cret', '/#/?loginData=***&uid=Mg&jwtToken=***'],
  ['an outside answer', 'https://app.test/?code=s3cret&state=x#/labs/', 'https://app.test/?code=***&state=x#/labs/'],
  ['an insurer\'s answer', '/#/callback/x#access_token=s3cret&scope=a', '/#/callback/x#access_token=***&scope=a'],
  ['a record of the way back', `/#/labs/?params=${twice({ back: 'login', params: { loginData: { uid: 's3cret' } } })}`,
    `/#/labs/?params=${twice({ back: 'login', params: { loginData: '***' } })}`],
  ['a record in a record',
    `/#/labs/?params=${inAddress({ params: { params: inAddress({ token: 's3cret', tab: 'a b' }) } })}`,
    `/#/labs/?params=${inAddress({ params: { params: inAddress({ token: '***', tab: 'a b' }) } })}`],
  ['a record that was cut off',
    `/#/labs/?tab=1&params=${twice({ token: 's3cret' }).slice(0, -9)}`, '/#/labs/?tab=1&params=***'],
  ['an address in a message', 'GET /x/?token=s3cret failed with 500', 'GET /x/?token=*** failed with 500'],
  ['a call that hands on the link\'s token', '/v1.1/api/member/profile/update-email/Mg/s3cret/verify/',
    '/v1.1/api/member/profile/update-email/Mg/***/verify/'],
  ['nothing to hide',
    '/#/labs/?name=O\'Hara%20%26%20co&zipcode=1&bad=%', '/#/labs/?name=O\'Hara%20%26%20co&zipcode=1&bad=%'],
])('%s', (_, address, masked) => {
  expect(maskAddress(address)).toBe(masked)
})

test('reaches every text of a record', () => {
  const event = { url: '/#/login/Mg/s3cret/', steps: [{ data: { to: '/#/?token=s3cret', status: 200 } }], none: null }
  maskWithin(event)
  expect(event).toEqual({ url: '/#/login/Mg/***/', steps: [{ data: { to: '/#/?token=***', status: 200 } }], none: null })
})
