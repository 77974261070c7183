/*
 * Tests the widget from its pure helpers up to its controller and three of its views. The client
 * tests replace `fetch` and check addresses, headers and errors, while the controller tests pass
 * in an object with just the client methods that a case needs. Many cases are about order: an
 * answer that comes late, gets lost or never comes, while the member has moved on. Tests that use
 * fake timers or spy on a prototype have to undo this themselves, whereas the replaced `fetch` is
 * undone after each test.
 */
import { flushPromises, shallowMount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { runController } from '@/core/screens'
import '@/services'
import { behaviours } from '@/shared/behaviours'
import { canRefresh, changedConnection, getStatusStyleDetails } from './connectionStatus'
import DetailsView from './details_view.vue'
import { findDirectoryLocations, getFullLocationAddress, getLocationName, selectDirectoryObject } from './directory'
import { MfConnectClient } from './mfConnectClient'
import type { MfConnection } from './mfConnectClient'
import { MfConnectCtrl } from './MfConnectCtrl'
import type { View } from './MfConnectCtrl'
import type { MfConnectData } from './mfConnectService'
import { MfEvents } from './mfEvents'
import OverviewView from './overview_view.vue'
import ValidatingView from './validating_view.vue'

/**
 * The ids differ on purpose, so that a mix-up shows: 1 is the connection, 2 its portal and 3 the
 * profile.
 */
const connection = (status: string): MfConnection => ({ id: 1, status, portal: { id: 2, name: 'Elm' }, profile: { id: 3 } })

// Two codes that read "Interaction required" differ in whether they can be refreshed. JOB_WAITING
// stands for a code that the table doesn't know: it has no style and no refresh.
test.each([
  ['JOB_PROFILES_FOUND', 'Connected', true], ['JOB_PENDING', 'Looking for available data', false], ['JOB_USER_CREDENTIALS', 'Update your information', false],
  ['JOB_USER_SECURITY_QUESTION', 'Interaction required', false], ['JOB_USER_INTERACTION', 'Interaction required', true], ['JOB_ERROR', 'Unknown error', true],
  ['PORTAL_UNDER_DEVELOPMENT', 'Pending portal', false], ['PORTAL_SUSPENDED', 'Not supported', false], ['JOB_WAITING', undefined, false],
])('%s reads "%s"', (status, short, refreshes) => {
  expect(getStatusStyleDetails(connection(status))?.short).toBe(short)
  expect(canRefresh(connection(status))).toBe(refreshes)
})

test('after a change the connection is whole again, for the next one to send, without the password', () => {
  const before = { ...connection('JOB_SUCCESS'), providers: [{ providerId: 4 }] }
  // Covers both kinds of gap: `providers` is null and gets filtered out, while `portal` is
  // undefined, passes the filter and would erase the portal if it weren't put back.
  // `connectionStatus` must not turn up in the result.
  const answer = { id: 1, connectionStatus: 'CREDENTIAL_ERROR', portal: undefined, providers: null } as unknown as MfConnection
  // `toEqual` ignores keys that are undefined, so the emptied `credentials` counts as absent.
  expect(changedConnection(answer, { ...before, credentials: { password: 'x' } })).toEqual({ ...before, status: 'JOB_REFRESHING' })
})

test('the directory is asked without the title, and names each doctor once', async () => {
  // Doctor 1 is listed twice and counts once. The other three entries have no `providerId`, and
  // the two facilities have no `practiceId` either, so they aren't taken for duplicates of each
  // other: 1 and 3.
  const findAllDirectorySearch = vi.fn(async () => [{ providerId: 1, practiceId: 5 }, { providerId: 1, practiceId: 6 }, { practiceId: 5 }, { facilityId: 7 }, { facilityId: 8 }])
  const found = await findDirectoryLocations({ findAllDirectorySearch } as unknown as MfConnectClient, ' Dr. Drake', '35203')
  // The space is optional because trimming comes before the title is cut: "Dr. Drake" loses "Dr."
  // and keeps the space after it.
  expect(findAllDirectorySearch).toHaveBeenCalledWith({ searchQuery: expect.stringMatching(/^ ?Drake$/), zip: '35203' })
  expect([found.providers.length, found.practices.length]).toEqual([1, 3])
})

test('places are named after their practice, or their address', () => {
  expect(getLocationName({ name: 'MAIN CLINIC', practice: { name: 'ACME HEALTH' } })).toBe('Acme Health: Main Clinic')
  expect(getLocationName({ name: 'Acme', practice: { name: 'ACME' } })).toBe('Acme')
  // In this form the accents are characters of their own. They must not split a word, or "Nuñez"
  // would fall into two. The result is composed again just to compare it.
  expect(getLocationName({ name: 'Clínica Nuñez'.normalize('NFD') }).normalize()).toBe('Clínica Nuñez')
  expect(getLocationName({ address: { address: '1 Elm St', state: 'AL', zipcode: '35203' } })).toBe('1 Elm St, AL 35203')
  expect(getFullLocationAddress(null)).toBe('')
  // An office id outweighs a type that says otherwise.
  expect(selectDirectoryObject({ officeId: 4, type: 'FACILITY' })).toEqual({ id: 4, type: 'OFFICE' })
  expect(() => selectDirectoryObject({ name: 'Elm' })).toThrow()
})

const DATA = { url: 'https://mf.test/', customerUuid: 'c', userUuid: 'u', accessToken: 't1' }
const BASE = 'https://mf.test/v1/customers/c/users/u/'
const answer = (body: unknown, status = 200) => new Response(typeof body === 'string' ? body : JSON.stringify(body), { status })
/**
 * Answers requests in the order given, then with empty lists. An Error is thrown, as `fetch` does
 * without a network. The filler is made anew each time, as the body of a Response can be read only
 * once.
 */
function serve(...answers: (Response | Error)[]) {
  const ask = vi.fn(async (_address: string, _request: RequestInit) => {
    const next = answers.shift() ?? answer([])
    if (next instanceof Error) throw next
    return next
  })
  vi.stubGlobal('fetch', ask)
  return ask
}
afterEach(() => vi.unstubAllGlobals())

// Of the two profiles marked as the member's own, 5 comes later and wins over 1; 7 is later still
// but isn't marked. A failed or unreadable lookup must not reject, as the widget opens without a
// profile, too.
test.each([
  ['the member\'s own, the last of several', answer([{ id: 1, isSelf: true }, { id: 5, isSelf: true }, { id: 7 }]), 5],
  ['none when it fails', answer('', 500), undefined], ['none when it can\'t be read', answer({ id: 1 }), undefined],
])('the profile at the service: %s', async (_, profiles, id) => {
  const ask = serve(profiles)
  const data = { ...DATA }
  const client = new MfConnectClient()
  await client.setMfConnectData(data)
  // The id is written into the very object that was passed in, so the test looks at `data` as well
  // as at the client.
  expect([data, client.getProfileId()]).toEqual([id ? { ...DATA, profileId: id } : DATA, id])

  // The new token has to reach the next request although the client was set up with the old one.
  // The directory id is given without a type, so neither is sent and the address has no query.
  client.setAccessToken('t2')
  await client.findPortalsByDirectoryId(4)
  expect(ask.mock.calls).toEqual([
    [`${BASE}profiles`, expect.objectContaining({ headers: { Authorization: 'Bearer t1' } })],
    [`${BASE}portals`, expect.objectContaining({ headers: { Authorization: 'Bearer t2' } })],
  ])
})

// The status in the body goes before that of HTTP, which steps in when the body has none: null
// becomes 0, and 401 is taken. A page of HTML and a missing answer have no words of their own and
// get the general message.
test.each([
  ['wrapped once more', answer({ error: '{"status":401,"message":"Too many"}' }, 401), { status: 401, message: 'Too many' }],
  ['as it stands', answer({ message: 'Later', status: 500 }, 500), { status: 500, message: 'Later' }],
  ['in no words', answer({ message: null, status: 500 }, 500), { status: 500, message: 'An unknown error occurred.' }],
  ['without a status of its own', answer({ message: 'No', status: null }, 401), { status: 401, message: 'No' }],
  ['a page', answer('<html>', 502), { status: 502, message: 'An unknown error occurred.' }],
  ['no answer', new Error('offline'), { status: 0, message: 'An unknown error occurred.' }],
])('a failure says what the service says: %s', async (_, failure, expected) => {
  // The first answer goes to the profile lookup in `setMfConnectData`, so the failure meets the
  // request under test.
  serve(answer([]), failure)
  const client = new MfConnectClient()
  await client.setMfConnectData({ ...DATA })
  await expect(client.findAllConnections()).rejects.toMatchObject(expected)
})

test.each(['', 'null'])('an empty answer is an empty list: "%s"', async (nothing) => {
  serve(answer([]), answer(nothing))
  const client = new MfConnectClient()
  await client.setMfConnectData({ ...DATA })
  expect(await client.findConnectionsForUser()).toEqual([])
})

/**
 * Runs the controller with a stubbed client but real events. `setMfConnectData` does nothing
 * unless a case brings its own, so no request goes out on opening.
 */
const open = (client: object, data: object = {}) => {
  const given = { setMfConnectData: async () => {}, ...client } as unknown as MfConnectClient
  const events = new MfEvents(data as MfConnectData, given)
  return runController(MfConnectCtrl, { params: {}, client: given, data, events, modalInstance: {} }).vm as MfConnectCtrl
}

// Portal 5 is found to be connected although the list has its id as the text "5" and the host
// gives a number. A 404 is passed over in silence, while a 500 shows a message; both leave the
// member at the connections.
test.each<[string, number, object, string[]]>([
  ['opens the widget', 3, {}, ['overview', 'credentials']],
  ['that is connected already leads to the connections', 5, {}, ['overview']],
  ['that nobody knows does so, too', 3, { status: 404 }, ['overview']],
  ['that fails says so above them', 3, { status: 500 }, ['overview', 'Error showing preselected portal']],
])('a portal chosen by the host %s', async (_, portalId, failure, expected) => {
  const vm = open({
    findAllConnections: async () => [{ id: 1, portalId: '5' }], findConnectionsForUser: async () => [connection('PORTAL_NO_PORTAL')],
    findPortalById: async (id: number) => 'status' in failure ? Promise.reject(failure) : { id },
  }, { preSelectedPortal: { portalId } })
  await flushPromises()
  // Puts the names of the open views and the error, if there is one, into one list, so that each
  // row states both.
  expect([...vm.views.map(({ name }) => name), vm.error].filter(Boolean)).toEqual(expected)
})

test('whoever has gone back from a search isn\'t led to what it finds', async () => {
  // Keeps the search open until the test calls `answer`, so that the member can go back first.
  let answer!: (portals: object[]) => void
  const vm = open({ findConnectionsForUser: async () => [], fetchPortalsByUrl: () => new Promise((found) => { answer = found }) })
  await flushPromises()
  await vm.showOptions()
  vm.showSearch('Portal')
  // Not awaited, as the promise is still waiting for the answer that comes after `back`.
  void vm.search('Portal', 'elm', '')
  vm.back()
  answer([])
  await flushPromises()
  expect([vm.view, vm.isLoading]).toEqual([{ name: 'options' }, false])
})

test('the ways to search are told when they are asked for, not to who comes back from a recommended portal', async () => {
  // Spied on at the prototype, as `open` makes its own MfEvents. It has to be restored at the end,
  // or later tests would share the spy.
  const tellView = vi.spyOn(MfEvents.prototype, 'tellView')
  const vm = open({ findConnectionsForUser: async () => [], findAllConnections: async () => [], findPortalById: async (id: number) => ({ id }) })
  await flushPromises()
  for (const step of [() => vm.showOptions(), () => vm.showSearch('Portal'), () => vm.back(), () => vm.openPortal(3), () => vm.back()]) {
    await step()
    await flushPromises()
  }
  // The first name is the view at the end, the rest are the views told. Going back from the search
  // tells "options" again, but going back from the portal doesn't: "credentials" is the last one
  // told.
  expect([vm.view?.name, ...tellView.mock.calls.map(([{ name }]) => name)]).toEqual(['options', 'overview', 'options', 'search', 'options', 'credentials'])
  tellView.mockRestore()
})

test('a connection that fails while the member is at its portal asks for the password', async () => {
  const found = connection('JOB_SUCCESS')
  // Each load hands out a copy, so changing `found` later shows up with the next load and not in
  // the connection that the controller already holds.
  const vm = open({ findAllConnections: async () => [], findConnectionsForUser: async () => [{ ...found }], findPortalById: async () => found.portal }, { preSelectedPortal: { portalId: 2 } })
  await flushPromises()
  const { step } = vm.view as Extract<View, { step: unknown }>
  const before = step.existing?.id
  vm.show({ name: 'launcher', step })
  found.status = 'JOB_USER_CREDENTIALS'
  vm.back()
  await flushPromises()
  // The step first knew connection 1. Once that is refused, the same portal is opened for a
  // password with no existing connection.
  expect([before, vm.view]).toEqual([1, { name: 'credentials', step: { portal: found.portal, existing: undefined } }])
})

// The middle column is what the service answers, and it must not matter. What counts is the status
// before: a JOB code turns to refreshing, while a PORTAL code stays, as that portal isn't being
// read.
test.each([
  ['JOB_SUCCESS', 'WAITING', 'JOB_REFRESHING'], ['JOB_ERROR', 'UNKNOWN_ERROR', 'JOB_REFRESHING'], ['PORTAL_SUSPENDED', 'WAITING', 'PORTAL_SUSPENDED'],
  ['JOB_USER_CREDENTIALS', 'CREDENTIAL_ERROR', 'JOB_REFRESHING'], ['PORTAL_SUSPENDED', 'SUCCESS', 'PORTAL_SUSPENDED'],
])('what comes of a refresh or a new password is waited for, whatever the answer tells: %s, %s', async (status, connectionStatus, expected) => {
  const vm = open({ findConnectionsForUser: async () => [], updateConnection: async () => ({ id: 1, connectionStatus }) })
  const shown = connection(status)
  await vm.refresh(shown)
  await vm.update(connection(status), { password: 'x' })
  // `refresh` is checked on the object passed in, which it changes in place, and `update` on the
  // connection of the view it opens.
  expect([shown, vm.view]).toMatchObject([{ status: expected }, { name: 'details', connection: { status: expected } }])
})

// The service may have made the connection though its answer never came. The second try updates it
// if the list shows one for the same portal; if the portal chosen or the one listed is another, it
// creates. `there` is the portal of the connection that turns up in the list.
test.each([
  ['a corrected password is the one that counts', 2, 'update new'], ['another portal is connected, too', 4, 'create new'],
  ['no other tab\'s portal gets the password', 2, 'create new', 9],
] as const)('after an answer got lost, %s', async (_, portalId, next, there: number = 2) => {
  // Status 0 and the method POST mark a request that was sent but got no answer.
  const lost = { status: 0, response: { config: { method: 'POST' } } }
  const sent: string[] = []
  const vm = open({
    findConnectionsForUser: vi.fn().mockResolvedValueOnce([]).mockRejectedValueOnce(lost).mockResolvedValue([{ ...connection('JOB_REFRESHING'), portal: { id: there } }]),
    createConnection: async ({ credentials }: MfConnection) => {
      // `push` returns the new length, so just the first request fails, and it is noted before it
      // does.
      if (sent.push(`create ${credentials!.password}`) === 1) throw lost
      return { id: 5 }
    },
    updateConnection: async (_: number, { credentials }: MfConnection) => {
      sent.push(`update ${credentials!.password}`)
      return { id: 1 }
    },
  })
  await flushPromises()
  const first = { portal: { id: 2, name: 'Elm', status: 'ACTIVE' as const } }
  await vm.connect(first, { password: 'old' })
  await vm.connect(portalId === 2 ? first : { portal: { ...first.portal, id: portalId } }, { password: 'new' })
  expect([...sent, vm.view?.name]).toEqual(['create old', next, 'validating'])
})

test.each<[string, (vm: MfConnectCtrl) => unknown]>([
  ['adding a portal that can\'t be checked', (vm) => vm.connect({ portal: { id: 2, name: 'Elm', status: 'INACTIVE' } }, { password: 'x' })],
  ['deleting a connection', (vm) => vm.remove(connection('JOB_SUCCESS'))],
])('%s is over before the list of connections has come again', async (_, change) => {
  // The first load is answered, and later ones stay open for good. The view must be back at the
  // overview by then, with `isLoading` still true.
  const findConnectionsForUser = vi.fn(() => new Promise(() => {})).mockResolvedValueOnce([])
  const vm = open({ findConnectionsForUser, createConnection: async () => connection('JOB_PENDING'), deleteConnection: async () => {} })
  await flushPromises()
  vm.show({ name: 'delete', connection: connection('JOB_SUCCESS') })
  await flushPromises()
  // Not awaited, as the change may wait for the list that never comes.
  void change(vm)
  await flushPromises()
  expect([vm.views, vm.isLoading]).toEqual([[{ name: 'overview' }], true])
})

// A 404 to a DELETE means that the goal is reached, so the host gets the same event as after a
// deletion that worked.
test('a connection that is gone already is told as deleted', async () => {
  const onEvent = vi.fn()
  const gone = { status: 404, response: { config: { method: 'DELETE' } } }
  await open({ findConnectionsForUser: async () => [], deleteConnection: () => Promise.reject(gone) }, { onEvent }).remove(connection('JOB_SUCCESS'))
  expect(onEvent).toHaveBeenCalledWith('onDeleteConnection', expect.objectContaining({ connectionId: 1, portalId: 2 }))
})

test.each<[string, (view: { unmount(): void }, vm: { isLoading: boolean }) => void, number]>([
  ['opens the next view', () => {}, 1], ['is nothing to a closed widget', (view) => view.unmount(), 0],
  ['is nothing to who is leaving', (_, vm) => { vm.isLoading = true }, 0],
])('a portal\'s answer %s', async (_, leave, times) => {
  vi.useFakeTimers()
  const vm = { isLoading: false, review: vi.fn(), client: { findConnectionById: async () => connection('JOB_USER_CREDENTIALS') } }
  const view = shallowMount(ValidatingView, {
    props: { vm: vm as unknown as MfConnectCtrl, connection: connection('JOB_PENDING') },
    global: { mocks: { $t: String }, plugins: [behaviours], stubs: ['preloader'] },
  })
  // Moves the clock without letting promises settle. The view has asked by then, but its answer
  // arrives after `leave`, which is the moment under test.
  vi.advanceTimersByTime(15_000)
  leave(view, vm)
  vi.useRealTimers()
  await flushPromises()
  expect(vm.review).toHaveBeenCalledTimes(times)
})

// `hasEverSucceeded` tells of the past. The present status decides, so the member lands at the
// details and not at the success view.
test('a refused password is no success, though an earlier one has worked', () => {
  const vm = open({ findConnectionsForUser: async () => [] })
  vm.review({ ...connection('JOB_USER_CREDENTIALS'), hasEverSucceeded: true })
  expect(vm.view?.name).toBe('details')
})

test('what came of a refresh is asked for half a minute after it began', async () => {
  vi.useFakeTimers()
  // Reactive, so that the mounted view notices when the test changes the status.
  const shown = reactive(connection('JOB_SUCCESS'))
  const findConnectionById = vi.fn(async () => connection('JOB_SUCCESS'))
  shallowMount(DetailsView, {
    props: { vm: { changing: {}, client: { findConnectionById } } as unknown as MfConnectCtrl, connection: shown },
    global: { mocks: { $t: String }, plugins: [behaviours], stubs: ['alert', 'safe-markup'] },
  })
  const asked = []
  // Lets 29 seconds pass before the refresh, so that a clock running since mounting would ask one
  // second into it and fail the test.
  await vi.advanceTimersByTimeAsync(29_000)
  shown.status = 'JOB_REFRESHING'
  // Counted from the refresh, these are 29, 31 and 91 seconds. The one request falls between the
  // first two, and its answer, JOB_SUCCESS, ends the asking.
  for (const seconds of [29, 2, 60]) {
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    asked.push(findConnectionById.mock.calls.length)
  }
  vi.useRealTimers()
  expect([shown.status, ...asked]).toEqual(['JOB_SUCCESS', 0, 1, 1])
})

// The answer changes the code from JOB_REFRESHING to JOB_PENDING, which still reads as looking for
// data. A second request within the two minutes shows that the list hasn't stopped there.
test('the list keeps asking for who was looking for data, also while that waits for another try', async () => {
  vi.useFakeTimers()
  const findConnectionById = vi.fn(async () => connection('JOB_PENDING'))
  shallowMount(OverviewView, {
    props: { vm: { connections: [connection('JOB_REFRESHING')], client: { findConnectionById } } as unknown as MfConnectCtrl },
    global: { mocks: { $t: String }, plugins: [behaviours], stubs: ['drawn-part'] },
  })
  await vi.advanceTimersByTimeAsync(120_000)
  vi.useRealTimers()
  expect(findConnectionById).toHaveBeenCalledTimes(2)
})
