/*
 * Runs the real REST client, storage, cache and handlers against a faked `fetch`, and checks both
 * what the caller gets and what the member notices. A test sets `answer`, sends a request and
 * compares `noticed`, to which the service stubs add their entries in order. Handlers and stubs
 * are installed once for all tests, so storage, router and announced challenges carry over unless
 * a test puts them back. Handlers may act after the caller has its result, which is why many tests
 * wait for a zero timer before they look.
 */
import { effectScope } from 'vue'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { askToLeave } from '../askToLeave'
import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import { registerStates, router } from '../router'
import { provideFiles } from '../screens'
import { sending } from '../sending/sending'
import { whileHere } from '../whileHere'
import { askAgain } from './askAgain'
import { ApiError } from './client'
import { installRestHandlers } from './handlers'
import '../graphql/graphQlService'
import '../storage/appStorage'
import './cacheService'
import './Divurodarez'

/**
 * `vi.mock` is moved above the imports, so the object its factory returns has to be hoisted too.
 * Tests change `latestTarget` to act as if the member had gone to another page.
 */
const guard = vi.hoisted(() => ({ latestTarget: 'labs', wantedPage: () => ({ state: 'labs', params: {} }) }))
vi.mock('../guard/wantedPage', () => guard)

/** The server's next answer. A negative status means none. */
let answer: { status?: number, body?: unknown, headers?: Record<string, string> }
/**
 * Rejects with a `TypeError`, as `fetch` does without a connection. Strings go out as they are, so
 * that a test can send HTML in place of JSON.
 */
const fetched = vi.fn(async (_url: string, _request?: RequestInit) => {
  const { status = 200, body, headers } = answer
  if (status < 0) throw new TypeError('Failed to fetch')
  return new Response(typeof body === 'string' ? body : JSON.stringify(body), { status, headers })
})
vi.stubGlobal('fetch', fetched)

/** What the member notices, in order. */
let noticed: string[]
/**
 * `noticed` is read when the inner function runs, so the stubs go on working after a test has
 * assigned a new list.
 */
const notice = (what: string) => () => { noticed.push(what) }
/**
 * Returns the very object it registers, so that a test can change it later, as with
 * `device.isMobileApp`.
 */
const stand = <T extends object>(name: string, service: T) => {
  Orvia.service(name as never, () => service as never)
  return service
}
const device = stand('deviceService', { isMobileApp: false })
/**
 * Not cleared between tests: a challenge announced in one is old news in the next, so a test that
 * needs a new one must use an unused id.
 */
const announced = new Set<number>()
stand('accountsService', {
  logout: (_: true, __: null, { next = '' }) => { noticed.push(`sign-out ${next}`.trim()) },
})
stand('inAppBrowserService', {})
stand('modalService', { open: notice('update dialog') })
stand('throttle', { handleFailedStatus: (status: number) => { if (status === 503) noticed.push('overload') }, trackEssentialApiStatus: async () => {} })
stand('$featureFlags', { fetchedFeatureFlags: {} })
const files = { template: () => undefined, controller: () => undefined }
// The journeys service is registered inside the loader, so it exists only once the loader has run.
// Code for rewards must wait for that.
provideFiles(files, async () => {
  stand('journeysService', {
    isChallengeNotCompleted: (id: number) => !announced.has(id), setChallengeCompleted: (id: number) => announced.add(id),
  })
  return files
})
stand('achievementService', { checkBadgeEligibility: async () => ({ newly_unlocked_badges: [{ id: 8 }] }) })
const commonUtils = stand('commonUtils', {
  isLocalServer: (): boolean => true,
  captureException: (message: string) => notice(message)(),
  getEligibleEventAndTriggerNpsModal: async () => notice('survey')(),
  openErrorModal: notice('error dialog'), openLevelUpModal: notice('new level'),
})
Orvia.rootScope.notification = { next: ({ id }: { id?: number }) => notice(`badge ${id}`)() } as never
// Only `go` is replaced, so an error page is noted but not opened. `transitionTo` still moves the
// real router, on which a later test relies.
router.stateService.go = ((state: string, _: object, { location }: { location: string }) => {
  notice(location === 'replace' ? `${state}, replace` : state)()
}) as never
Orvia.listen('newChallengeCompleted', notice('challenge'))

const { $apolloClient, appStorage, cacheService, Divurodarez } = Orvia.services
Divurodarez.setBaseUrl('https://api.test/')
Divurodarez.setRequestSuffix('/')
installRestHandlers()
registerStates([{ name: 'lab_detail', url: '/lab/', wordsNotFound: true }])

// `mockClear` forgets the recorded calls but keeps the faked answers. Storage is not emptied here,
// so a test that stores a token removes it itself.
beforeEach(() => {
  answer = { body: { data: {} } }
  noticed = []
  device.isMobileApp = false
  guard.latestTarget = 'labs'
  Divurodarez.deleteAuthHeader()
  fetched.mockClear()
})

// `data` is unwrapped when it stands alone, but with the terms flag beside it the caller gets the
// whole body. Empty rows vanish from the list itself, not from lists inside a record: `limits`
// keeps its `null`.
test.each([
  [{ data: 5, is_medical_terms_accepted: false }, { data: 5, is_medical_terms_accepted: false }],
  [{ data: null }, null],
  [{ count: 2 }, { count: 2 }],
  [[1, 2], [1, 2]],
  [{ data: [null, { id: 1, limits: [0, null] }] }, [{ id: 1, limits: [0, null] }]],
])('of the body %j the caller gets %j', async (body, result) => {
  answer = { body }
  expect(await Divurodarez.one('v1.1/api/x/').get()).toEqual(result)
})

// Here the `null` must stay: without it the error of the second row would move to index 0 and seem
// to belong to the first.
test('a refusal keeps its rows in their places', async () => {
  const body = [null, { device_name: ['It is taken.'] }]
  answer = { status: 400, body }
  expect(await Divurodarez.one('x').post().catch((error: ApiError) => error.response.data)).toEqual(body)
})

// A middle part counts as one id, so its slashes are encoded, while the first and last parts may
// hold several steps. `new URL` resolves `..` by itself, so one left in a part would shorten the
// path compared here.
test.each([
  [['/v1.1/api/care/', 42, 'update/status/'], 'v1.1/api/care/42/update/status/'],
  [['v1.1/api/care', '../../account/logout', 'details'], 'v1.1/api/care/account%2Flogout/details/'],
  [['v1.1/api/care/', '..', '../account/logout/'], 'v1.1/api/care/account/logout/'],
  [['v1.1/api/care/', 'A/1?b#c', ''], 'v1.1/api/care/A%2F1%3Fb%23c/'],
])('the parts %j lead to %s, whatever a link has put in the place of an id', async (parts, path) => {
  await Divurodarez.one(...parts).get()
  expect(new URL(fetched.mock.calls[0]![0]).pathname).toBe(`/${path}`)
})

// `undefined` is left out but 0 is sent. A list repeats its name, and an object travels as JSON.
test.each([
  [{ none: undefined }, ''],
  [{ text: 'knee & "hip" +1', page: 0, kinds: ['a', 'b'], near: { zip: 1 } },
    '?text=knee%20%26%20%22hip%22%20%2B1&page=0&kinds=a&kinds=b&near=%7B%22zip%22%3A1%7D'],
])('the parameters %j go out as %s', async (params, query) => {
  await Divurodarez.one('x').get(params)
  expect(fetched.mock.calls[0]![0]).toBe(`https://api.test/x/${query}`)
})

// The limit grows with the upload: 20 MB are 167,772,160 bits, which take about 336 seconds at
// 500,000 bits a second. The request must still run then and be given up at most 15 minutes later.
// A plain question must outlast 59 seconds but not 119.
test.each([
  ['a question', 'get', undefined, 1, 59],
  ['a document of 20 MB at half a megabit in a second', 'post', 20, 15, 336],
] as const)('%s is given up after a while, but not before its answer may be there', async (_, method, size, minutes, seconds) => {
  vi.useFakeTimers()
  onTestFinished(() => { vi.useRealTimers() })
  const form = new FormData()
  if (size) form.append('document', new File([new Uint8Array(size * 1024 * 1024)], 'scan.pdf'))
  const ask = () => Divurodarez.one('x')[method](size && form)
  await ask()
  // An answered request has to clear its timer, or timers would pile up with each call.
  expect(vi.getTimerCount()).toBe(0)

  fetched.mockImplementationOnce(() => new Promise(() => {}))
  void ask()
  // Nothing is awaited before this, so `fetch` must have been called by the time `ask` returns.
  // Otherwise this would be the signal of the first, finished request.
  const { signal } = fetched.mock.lastCall![1]!
  vi.advanceTimersByTime(seconds * 1_000)
  expect(signal!.aborted).toBe(false)
  vi.advanceTimersByTime(minutes * 60_000)
  expect(signal!.aborted).toBe(true)
})

test('an answer\'s headers come with its data where asked', async () => {
  answer = { body: { data: { id: 4 } }, headers: { 'response-token': 'r7' } }
  const { data, headers } = await Divurodarez.one('questionnaire').getWithHeaders<{ id: number }>()
  expect([data, headers.get('response-token')]).toEqual([{ id: 4 }, 'r7'])
})

test('what the member has earned is announced once, and not again at sign-in', async () => {
  const earned = { achieved_level_details: { level_name: 'Gold' }, nps_events: ['a'], badge_ids: [8] }
  // The caller gets its answer before the rewards are announced, so the timer gives the dialogs
  // and the badge check time to run.
  const ask = async (body: object) => {
    answer = { body }
    noticed = []
    await Divurodarez.one('x').post()
    await new Promise((done) => setTimeout(done))
    return noticed
  }
  // The badge comes last because it waits for the eligibility check. Challenge 1 is listed twice
  // and 2 is new as well, yet there is one broadcast per answer, not one per challenge.
  expect(await ask({ ...earned, data: {}, completed_challenges: [{ id: 1 }, { id: 2 }, { id: 1 }] }))
    .toEqual(['new level', 'survey', 'challenge', 'badge 8'])
  // The token marks an answer to sign-in, which skips level, survey and badges. Challenges are
  // still compared with those known: 3 is new, 1 is not.
  expect(await ask({ ...earned, data: {}, completed_challenges: [{ id: 3 }, { id: 1 }], auth_token: 't' }))
    .toEqual(['challenge'])
  // New challenges go in front of the earlier ones, so 3 precedes 1 and 2.
  expect(Orvia.rootScope.completedChallenges?.map(({ id }) => id)).toEqual([3, 1, 2])
  // An empty object or list counts as nothing earned.
  expect(await ask({ data: {}, achieved_level_details: {}, nps_events: [], completed_challenges: [] })).toEqual([])
})

test('the next member doesn\'t hear what the last one has earned, and whoever gets the answer knows of it', async () => {
  const earned = { data: {}, achieved_level_details: { level_name: 'Gold' }, completed_challenges: [{ id: 9 }] }
  const isTold = () => Orvia.rootScope.hasCompletedChallenge
  // The test before has left this flag set, so it has to start from false here.
  Orvia.rootScope.hasCompletedChallenge = false
  appStorage.set('auth_token', 'a')
  answer = { body: earned }
  const settled = vi.fn()
  // The answer belongs to a session that is gone when it arrives. The promise then neither
  // resolves nor rejects, so the old screen does nothing with it.
  void Divurodarez.one('x').post().then(settled, settled)
  appStorage.set('auth_token', 'b')
  await new Promise((done) => setTimeout(done))
  expect([settled.mock.calls, noticed, isTold()]).toEqual([[], [], false])

  // Another tab has signed in the next member, while this page still belongs to the last one.
  Divurodarez.setConfigurationAuthHeader('Token a')
  void Divurodarez.one('x').post().then(settled, settled)
  await new Promise((done) => setTimeout(done))
  expect([settled.mock.calls, noticed, isTold()]).toEqual([[], [], false])

  Divurodarez.setConfigurationAuthHeader('Token b')
  // Header and stored token agree again, so the answer arrives. The flag must already be set when
  // the caller's `then` runs, though the announcement itself comes later.
  expect(await Divurodarez.one('x').post().then(isTold)).toBe(true)
  appStorage.remove('auth_token')
})

test('the platform\'s settings arrive though the session ends meanwhile, or nothing would ever show', async () => {
  appStorage.set('auth_token', 'stale')
  const asked = Divurodarez.one('settings').forEverybody().inBackground().get()
  appStorage.remove('auth_token')
  expect(await asked).toEqual({})
})

test('a visitor gets their answers, though a member signs out or in in another tab meanwhile', async () => {
  const { current } = router.globals
  // On the sign-in page the asker is a visitor, so none of the three token changes below may hold
  // the answer back.
  router.globals.current = { name: 'login' }
  for (const [before, after] of [['a', ''], ['', 'a'], ['a', 'b']]) {
    appStorage.set('auth_token', before)
    const answered = whileHere()(Divurodarez.one('login').post())
    appStorage.set('auth_token', after)
    expect(await answered).toEqual({})
  }
  appStorage.remove('auth_token')
  router.globals.current = current
})

/**
 * `on` is the page that asks, and `then` the page open when the answer arrives. `again` means that
 * `labs` is being asked for once more, and `isUnasked` that the app does so by itself.
 */
interface Circumstances { on?: string, then?: string, phone?: boolean, params?: object, body?: string, inBackground?: boolean, again?: boolean, isUnasked?: boolean, sends?: boolean, types?: boolean }
const [get, ask, post] = ['get', 'ask', 'post'] as const
// Rows differ from a neighbour in one circumstance, which shows what decides. A 500 opens the
// error page for a `get` but not for a `post`, whose failure is left to the caller. No answer
// gives the status -1, and unreadable data keeps its 200 but still fails.
test.each([
  ['an invalid token', 401, get, {}, ['sign-out labs']],
  ['an invalid token where the caller handles everything', 401, get, { params: { ignore_error: true } }, []],
  ['a server error', 500, get, {}, ['server_error, replace']],
  ['a server error for a page already left', 500, get, { then: 'dashboard' }, []],
  ['a missing record', 404, get, {}, ['page_not_found, replace']],
  ['a missing record for a page already left', 404, get, { then: 'dashboard' }, []],
  ['a missing record on a page that says so itself', 404, get, { on: 'lab_detail' }, []],
  ['a missing record after a long question on such a page', 404, ask, { on: 'lab_detail' }, ['page_not_found, replace']],
  ['a missing record after a change', 404, post, {}, []],
  ['a server error after a change', 500, post, {}, []],
  ['a server error for what the page shows already', 500, get, { again: true }, []],
  ['a server error for the next page meanwhile', 500, get, { on: 'dashboard', again: true }, ['server_error, replace']],
  ['a server error while something is sent', 500, get, { sends: true }, []],
  ['a server error while something is typed', 500, get, { types: true }, ['error dialog']],
  ['an invalid token after a change', 401, post, {}, ['sign-out labs']],
  ['a server error in the background', 500, get, { inBackground: true }, []],
  ['a missing record in the background', 404, post, { inBackground: true }, []],
  ['an overloaded server in the background', 503, get, { inBackground: true }, ['overload']],
  ['an overloaded server when a page is asked for once more', 503, get, { again: true }, ['overload']],
  ['an overloaded server when the app looks by itself', 503, get, { again: true, isUnasked: true }, []],
  ['an invalid token in the background', 401, get, { inBackground: true }, ['sign-out labs']],
  ['an old version of the phone app', 426, get, { phone: true }, ['update dialog']],
  ['an old version in the browser', 426, get, {}, []],
  ['a refusal', 400, post, {}, []],
  ['no answer', -1, get, {}, []],
  ['a page in place of data', 200, get, { body: '<html>Sign in to the hotel network</html>' }, []],
] as [string, number, 'get', Circumstances, string[]][],
)('%s (%i)', async (_, status, method, circumstances, outcome) => {
  const { on = 'labs', then = on, phone = false, params, body = '{}', inBackground, again, isUnasked, sends, types } = circumstances
  answer = { status, body }
  device.isMobileApp = phone
  guard.latestTarget = 'labs'
  // Started while `labs` is the target, before `on` takes effect. With `on: 'dashboard'` the
  // repeat thus belongs to another page than the request, and the error page does open.
  if (again) void askAgain(() => new Promise((done) => setTimeout(done)), isUnasked)
  guard.latestTarget = on
  Divurodarez.setConfigurationAuthHeader('Token a')
  const request = Divurodarez.one('x')
  const page = effectScope()
  // The scope stands for an open page. Stopping it at the end disposes of what was registered in
  // it, so that it doesn't reach the next row.
  if (types) page.run(() => askToLeave(() => true))
  if (sends) void sending(() => '').send(() => new Promise((done) => setTimeout(done)))
  // The second `one` shows that the background mark passes on to a request derived from the first.
  const asked = (inBackground ? request.inBackground().one('y') : request)[method](params)
  // Set after the request has gone out but before its answer is awaited, as when the member moves
  // on meanwhile.
  guard.latestTarget = then
  // The failure becomes a plain value, so a call that wrongly succeeds fails the next check
  // instead of passing unseen.
  const error = await asked.catch((failure: unknown) => failure)
  expect(error).toBeInstanceOf(ApiError)
  expect((error as ApiError).status).toBe(status)
  await new Promise((done) => setTimeout(done))
  expect(noticed).toEqual(outcome)
  page.stop()
})

test('failed calls of members are reported, whatever name their phone\'s shell serves the app under', async () => {
  vi.spyOn(commonUtils, 'isLocalServer').mockReturnValueOnce(false)
  // `configConstant` is shared by all tests, so the address for reports is emptied again at the
  // end.
  Object.assign(configConstant, { SENTRY_DSN: 'https://errors.test' })
  answer = { status: 500, body: '{}' }
  await Divurodarez.one('x').inBackground().get().catch(() => {})
  await vi.waitFor(() => expect(noticed).toEqual(['API error with 500 code']))
  Object.assign(configConstant, { SENTRY_DSN: '' })
})

// `reload` makes the second opening a transition of its own, since the router ignores a move to
// the same state with the same parameters. `latestTarget` stays `labs` throughout, so a page's
// name alone can't tell the two visits apart.
test('a page that was left while it asked again can say the next time that it can\'t be opened', async () => {
  const open = () => router.stateService.transitionTo('lab_detail', {}, { reload: true })
  await open()
  void askAgain(() => new Promise(() => {}))
  await open()
  answer = { status: 500, body: '{}' }
  await Divurodarez.one('x').get().catch(() => {})
  await new Promise((done) => setTimeout(done))
  expect(noticed).toEqual(['server_error, replace'])
})

// The columns are the header when asking, the token in storage and the header when the answer
// arrives, then a header of the request's own. Only the first row signs out, because there all of
// them still mean the same session.
test.each([
  ['of a session that has run out leads back to the page', 'Token a', 'a', 'Token a', undefined, ['sign-out labs']],
  ['of the last session leaves the new one alone', 'Token a', 'b', 'Token b', undefined, []],
  ['leaves alone who has signed in in another tab', 'Token a', 'b', 'Token a', undefined, []],
  ['of a token that was never this session\'s changes nothing', 'Token a', 'a', 'Token a', 'Bearer x', []],
  ['after sign-out throws no registration away', 'Token a', undefined, undefined, undefined, []],
  ['that nobody had leaves visitors on their page', undefined, undefined, undefined, undefined, []],
])('a refused token %s', async (_, asked, kept, now, own, outcome) => {
  answer = { status: 401, body: '{}' }
  if (asked) Divurodarez.setConfigurationAuthHeader(asked)
  // The request takes its header here. The lines below change storage and header before the answer
  // is handled, so their order matters.
  const failed = Divurodarez.one('x').withHeaders(own ? { authorization: own } : {}).get().catch(() => {})
  if (kept) appStorage.set('auth_token', kept)
  if (now) Divurodarez.setConfigurationAuthHeader(now)
  else Divurodarez.deleteAuthHeader()
  await failed
  await new Promise((done) => setTimeout(done))
  expect(noticed).toEqual(outcome)
  appStorage.remove('auth_token')
})

// Three steps of 1,000 seconds exceed the 1,800 seconds of the first token, so it survives only
// because each answer renews it. After the last answer 1,800 seconds and a millisecond pass
// without one, and it is gone.
test('the session lasts as long as the member goes on', async () => {
  vi.useFakeTimers()
  appStorage.set('auth_token', 't', { expires: 1800, expirationUnit: 'seconds' })
  for (let asked = 0; asked < 3; asked++) {
    vi.advanceTimersByTime(1_000_000)
    await Divurodarez.one('x').get()
  }
  expect(appStorage.get('auth_token')).toBe('t')
  vi.advanceTimersByTime(1_800_001)
  expect(appStorage.get('auth_token')).toBeUndefined()
  vi.useRealTimers()
  appStorage.remove('auth_token')
})

test('the next member never gets the last member\'s answers', async () => {
  const records = () => Divurodarez.one('history').getCached<{ of: string }>({ page: 1 })
  const member = (of: string) => {
    answer = { body: { data: { of } } }
    Divurodarez.setConfigurationAuthHeader(`Token ${of}`)
  }
  member('ada')
  const first = await records()
  // A screen may change what it got without spoiling the kept answer, as the next line shows.
  first.of = 'changed by a screen'
  expect(await records()).toEqual({ of: 'ada' })
  expect(fetched).toHaveBeenCalledTimes(1)

  member('ben')
  expect(await records()).toEqual({ of: 'ben' })
  // Removing the header also drops the kept answers: the same member asks again after it and
  // causes the third request.
  Divurodarez.deleteAuthHeader()
  member('ben')
  await records()
  expect(fetched).toHaveBeenCalledTimes(3)
})

test('slow-changing answers are shared until they are too old, and failures are not kept', async () => {
  const ask = (params = {}) => cacheService.cacheApiCall('x', 'x', 1_000, true, params)
  answer = { status: 400 }
  // Both calls start before the answer is there, so they share one request and fail together.
  const failures = await Promise.allSettled([ask(), ask()])
  expect(failures.map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(fetched).toHaveBeenCalledTimes(1)

  answer = { body: { data: {} } }
  // The order of parameters makes no difference: these two calls add one request to the failed
  // one, which makes two.
  await ask({ a: 2, b: 1 })
  await ask({ b: 1, a: 2 })
  expect(fetched).toHaveBeenCalledTimes(2)

  // Without fake timers this moves only the clock. The answer is now 1,001 ms old with a limit of
  // 1,000, so it is fetched again, and the change of language causes the fourth request.
  vi.setSystemTime(Date.now() + 1_001)
  await ask({ a: 2, b: 1 })
  Orvia.broadcast('languageChanged', 'es')
  await ask({ a: 2, b: 1 })
  expect(fetched).toHaveBeenCalledTimes(4)
  vi.useRealTimers()
})

test('failures of the GraphQL services take the same road', async () => {
  // An error inside a successful answer is only written to the console, so the console is listened
  // to as well.
  vi.spyOn(console, 'error').mockImplementation(notice('logged'))
  const operation = { query: 'query Summary { id }', operationName: 'Summary', context: { apiName: 'fhir' as const } }
  const ask = () => $apolloClient.query(operation)
  answer = { status: 500, body: { errors: [{ message: 'Down' }] } }
  // The error keeps the status and the parsed body, which callers may read.
  await expect(ask()).rejects.toMatchObject({ networkError: { statusCode: 500, result: answer.body } })
  await vi.waitFor(() => {
    expect(noticed).toEqual(['GraphQL Network Failure Error with response code 500', 'server_error, replace'])
  })

  noticed = []
  const asked = ask()
  guard.latestTarget = 'dashboard'
  await expect(asked).rejects.toThrow()
  await expect($apolloClient.query({ ...operation, context: { inBackground: true } })).rejects.toThrow()
  // `askAgain` ends before the request fails, as when another request in the same callback has failed first.
  let late!: Promise<unknown>
  await askAgain(() => { late = ask() })
  await expect(late).rejects.toThrow()
  // Three failures, for a page already left, in the background and in a repeated request, are each
  // reported, but none opens the error page.
  await vi.waitFor(() => expect(noticed).toEqual(Array(3).fill('GraphQL Network Failure Error with response code 500')))

  // The status is 200 this time, so the call still rejects with the server's message, but the last
  // thing noticed is the console entry.
  answer = { body: { errors: [{ message: 'No such field' }] } }
  await expect(ask()).rejects.toThrow('No such field')
  expect(noticed.at(-1)).toBe('logged')
})
