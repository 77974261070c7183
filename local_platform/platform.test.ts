// @vitest-environment node
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { PlatformRequest } from './platform'
import { handle } from './server'

/**
 * The headers that `Platform.handle` demands of the app's calls. Without them a call ends with 400
 * before its session is looked at, and the checks for 401 below would prove nothing.
 */
const APP = { accept: 'application/json', portal: 'orvia', 'app-portal': 'orvia' }
const server = createServer((request, response) => { void handle(request, response, () => response.writeHead(404).end()) })
let origin = ''
// Port 0 lets the system pick a free port, so `origin` is known only now. Tables of `test.each`
// are built earlier and therefore hold paths without it.
beforeAll(async () => {
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => server.close())
// The promise is returned so that Vitest waits for the reset. Tests that read `requests()[0]`
// count on an empty list, and sessions don't outlast a test, so each signs in for itself.
beforeEach(() => door('reset', {}))

/**
 * A body makes it a POST, which is why the reset passes an empty object.
 */
const door = (name: string, body?: object) =>
  fetch(`${origin}/local-platform/${name}`, { method: body ? 'POST' : 'GET', body: JSON.stringify(body) })
const requests = async () => await (await door('requests')).json() as (PlatformRequest & { key: string })[]

/**
 * Signs in as a guest. The token works after both `Token` and `Bearer`, since `whoAsks` strips
 * either word.
 */
async function session() {
  const answer = await fetch(`${origin}/v1.1/api/account/login-as-guest/`, { method: 'POST', headers: APP })
  return ((await answer.json()) as { auth_token: string }).auth_token
}

// The call has no session, which doesn't matter here: a request is recorded before it is checked.
test('every value of a repeated query key is kept', async () => {
  await fetch(`${origin}/v1.1/api/calendar/event/list/?type=2&type=5&search=a`, { headers: APP })
  expect((await requests())[0]!.query).toEqual({ type: ['2', '5'], search: 'a' })
})

const SHARE = 'v1.1/api/claims/eob-doc/share'
test.each([
  ['reading a share', 'GET', `${SHARE}/1/`, false],
  ['opening it with its password', 'POST', `${SHARE}/access/`, false],
  ['sharing', 'POST', `${SHARE}/`, true],
  ['a relative’s questionnaire from an e-mail', 'GET', 'v1.1/api/member/invite-family-member/u1/2/history-questionnaire/', false],
  ['the same inside the app', 'GET', 'v1.1/api/member/invite-family-member/2/history-questionnaire/', true],
])('who may ask: %s', async (_, method, path, needsSession) => {
  const { status } = await fetch(`${origin}/${path}`, { method, headers: APP })
  // Compares only with 401, because an open call may still be refused for other reasons, such as
  // its empty body.
  expect(status === 401).toBe(needsSession)
})

// Handlers are kept by key and then by method. If one area's entry replaced the other's instead of
// joining it, one of the two methods would lose its handler and not answer 200.
test.each(['GET', 'POST'])('two areas share an endpoint: %s', async (method) => {
  const headers = { ...APP, authorization: `Token ${await session()}` }
  expect((await fetch(`${origin}/v1.1/api/account/member-notification-settings/`, { method, headers })).status).toBe(200)
})

test('an upload is served again, byte by byte', async () => {
  // Bytes that don't survive being read as text: 255 and 128 aren't valid UTF-8 here, and 13, 10
  // is the line break that also separates the parts of a multipart body.
  const bytes = new Uint8Array([0, 255, 13, 10, 128])
  const form = new FormData()
  form.append('name', 'Scan')
  form.append('document', new File([bytes], 'my scan.pdf', { type: 'application/pdf' }))
  await fetch(`${origin}/v1.1/api/member/medical-doc/add/`, { method: 'POST', headers: APP, body: form })
  const { name, document } = (await requests())[0]!.body
  // `document` is now the path that serves the file, such as `/uploads/1/my%20scan.pdf`. It starts
  // with a slash, so it can follow the origin directly.
  const served = await fetch(origin + String(document))
  expect([name, served.headers.get('content-type')]).toEqual(['Scan', 'application/pdf'])
  expect(new Uint8Array(await served.arrayBuffer())).toEqual(bytes)
})

test('every drawing of the samples has its icon', async () => {
  const headers = { ...APP, authorization: `Token ${await session()}` }
  const records = (path: string, ...ids: number[]) => ids.map((id) => `${path}/${id}/`)
  const answers = await Promise.all([
    'member/dashboard-api/', 'journeys/rewards/', 'journeys/current-stage-detail/?page_size=99', 'journeys/sectional-challenges/covid-long/',
    'resources/categories/?resource_type=covid', 'resources/categories/?resource_type=program', ...records('resources', 1, 2, 3, 4, 5),
    ...records('programs/programs', 1, 2, 3, 4, 5, 21, 22), ...records('journeys/challenges', 901, 902, 903, 904, 905, 906),
  ].map(async (path) => (await fetch(`${origin}/v1.1/api/${path}`, { headers })).text()))
  const named = answers.map((answer) => answer.match(/[\w/-]+\.svg\?[\w-]+/g) ?? [])
  // An answer that names no drawing fails here. Otherwise an error or an empty sample would pass,
  // with nothing left to check.
  expect(named.filter((drawings) => !drawings.length)).toEqual([])
  const served = await Promise.all([...new Set(named.flat())].map(async (address) => [address, (await fetch(new URL(address, origin))).status]))
  // Address and status stay together, so a failure shows which drawing is missing.
  expect(served.filter(([, status]) => status !== 200)).toEqual([])
})

test('the services beside the REST API go by keys of their own, and can be overridden', async () => {
  const token = await session()
  const ask = async (path: string, body?: object, headers: object = {}) => {
    const answer = await fetch(`${origin}/${path}`, {
      method: body ? 'POST' : 'GET', headers: { authorization: `Bearer ${token}`, ...headers }, body: JSON.stringify(body),
    })
    return [answer.headers.get('response-token'), await answer.json()]
  }
  // Only the GraphQL calls carry the app's headers, because `handle` demands them there but not of
  // the other three services. The empty body of the last row makes it a POST.
  const answers: [key: string, path: string, body?: object, headers?: object][] = [
    ['pss.getProviders', 'pss/graphql', { operationName: 'getProviders' }, APP],
    ['fhir.getSummary', 'fhir/graphql', { operationName: 'getSummary' }, APP],
    ['nps_v2.get_questionnaire', 'nps/questionnaire?event_names=sign_in'],
    ['generate_url', 'token-service/api/v1.0/oauth/generate_url/4/'],
    ['mf.createConnection', 'mf-connect/v1/customers/c/users/u/ui/connections', {}],
  ]
  for (const [key, path, body, headers] of answers) {
    await door('answers', { key, status: 200, body: { of: key }, headers: { 'response-token': 't1' } })
    // The body comes back bare, without a `data` envelope, as an override is sent just as it was
    // given.
    expect(await ask(path, body, headers)).toEqual(['t1', { of: key }])
  }
})

test('a plain form needs none of the app’s headers', async () => {
  await door('answers', { key: 'lifeworks', status: 200, body: '<h1>Welcome</h1>', headers: { 'Content-Type': 'text/html' } })
  // `fetch` sets the form's content type from `URLSearchParams` and adds a charset, so `handle`
  // compares only the start of that header.
  const answer = await fetch(`${origin}/v1.1/sso/saml/login/pendra/lifeworks/`, {
    method: 'POST', body: new URLSearchParams({ token: 't', RelayState: 'home' }),
  })
  expect(await answer.text()).toBe('<h1>Welcome</h1>')
  expect((await requests())[0]!.body).toEqual({ token: 't', RelayState: 'home' })
})

// Birmingham exists in two states, and the state decides: 33.5186 for AL, 34.1898 for California.
// A position yields the latitude of a known place, 34.0901, not the 34.1 that was asked for.
test.each([
  ['address=35203', 33.5186],
  ['address=35203,US', 33.5186],
  ['address=Birmingham, AL', 33.5186],
  ['address=Birmingham, California', 34.1898],
  ['address=1200 20th Street South, Birmingham, AL 35205', 33.5009],
  ['latlng=34.1,-118.4', 34.0901],
  ['address=99999', undefined],
])('the geocoder finds %s', async (query, latitude) => {
  const answer = await fetch(`${origin}/geocoder/?${query}`)
  const { results } = await answer.json() as { results: { geometry: { location: { lat: number } } }[] }
  // An unknown postal code gives an empty list, not an error, so the latitude is `undefined`.
  expect(results[0]?.geometry.location.lat).toBe(latitude)
})
