/*
 * Drives the controllers for portal credentials and for unknown portal links without a template,
 * with the service calls mocked and the clock faked. `open` starts a form and `submitted` sends it
 * and lets the reply arrive, so a test then only sets what `check` answers and moves the time on.
 * The outcome is read from the spies shared by the tests: `go` for leading the member on,
 * `success` for the thumbs-up, and `create` and `update` for what was sent. Since checking
 * outlives the form, several tests leave it or open a second one while the first check still runs.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import '@/core/native/imageCache'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import { runController } from '@/core/screens'
import '@/services'
import '@/shared/commonUtils/later'
import '../doctorsService'
import type { AutomationStatus, PortalEntry } from '@/shared/records/portals'
import { ProvidePortalCredentialsCtrl } from './ProvidePortalCredentialsCtrl'
import { UnknownPortalLinkCtrl } from './UnknownPortalLinkCtrl'

const { commonUtils, doctorsService, mixPanelService } = Orvia.services
const go = vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
const success = vi.spyOn(commonUtils, 'thumbsUpModal').mockReturnValue(undefined as never)
const check = vi.spyOn(doctorsService, 'getAutomationStatus')
vi.spyOn(commonUtils, 'encryptDataInRSA').mockResolvedValue('secret')
const create = vi.spyOn(doctorsService, 'createMemberPortal')
const update = vi.spyOn(doctorsService, 'updateMemberPortal')

beforeEach(() => {
  vi.useFakeTimers()
  // This forgets recorded calls but keeps implementations, so the navigation and encryption mocks
  // set up once above still hold. What `check`, `create` and `update` answer also carries over,
  // which is why tests set it anew.
  vi.clearAllMocks()
  const entry = { id: 3, name: 'Bay', physician_practice_map: [], practice_names: [], affected_member_connections: null, is_labs_only_portal: false }
  // It is set again before each test because one test makes this very call fail and then return no
  // portals. Each call hands out a new copy of the entry, so changes that a form makes to its
  // portal don't reach the next form.
  vi.spyOn(doctorsService, 'getPortalList').mockImplementation(async () => [{ ...entry } as PortalEntry])
})

function open() {
  const { scope, vm } = runController(ProvidePortalCredentialsCtrl, { params: {} })
  return { vm: vm as ProvidePortalCredentialsCtrl, leave: () => scope.stop() }
}
/**
 * Create and update give the same reply, so the helper works whichever of them a submission uses.
 * With `leavesAtOnce`, the form is left while the reply is still pending.
 */
async function submitted(seconds?: number, leavesAtOnce = false) {
  const reply = { id: 8, is_automation_triggered: true, max_automation_verification_wait_time: seconds! }
  create.mockResolvedValue(reply)
  update.mockResolvedValue(reply)
  const screen = open()
  // Moving the clock by zero lets settled promises run their handlers, so the portal list has
  // arrived before the form is sent.
  await vi.advanceTimersByTimeAsync(0)
  void screen.vm.submit()
  if (leavesAtOnce) screen.leave()
  await vi.advanceTimersByTimeAsync(0)
  return screen
}
const cut = new ApiError(-1, { status: -1, data: {}, config: { url: '', method: 'POST', params: {} } })
/**
 * Unless told otherwise, the automation counts as running exactly while there is no verdict:
 * `answer(null)` gives `is_automation_triggered: true`, `answer(false)` gives `false`.
 */
const answer = (is_valid: boolean | null, is_automation_triggered = is_valid === null): AutomationStatus => ({ is_valid, is_automation_triggered })

// The columns are the wait time in the reply, the expected number of checks and the seconds that
// the member is kept. With 45, nothing has happened after 59,999 ms. With 0 or no time at all, the
// member goes on at once and the portal isn't asked.
test.each([[45, 4, 60], [50, 5, 60], [0, 0, 0], [undefined, 0, 0]])(
  'a portal that hasn’t decided after %s seconds was asked %i times, and the member goes on once', async (seconds, times, left) => {
    check.mockResolvedValue(answer(null))
    await submitted(seconds)
    await vi.advanceTimersByTimeAsync(Math.max(0, left * 1_000 - 1))
    expect(go).toHaveBeenCalledTimes(left ? 0 : 1)
    await vi.advanceTimersByTimeAsync(200_000)
    expect(check).toHaveBeenCalledTimes(times)
    expect(go).toHaveBeenCalledOnce()
  })

test('slow answers keep nobody waiting for longer', async () => {
  // Each answer takes 50 seconds, so waiting for answers one after the other would overrun. The
  // member must still go on within the 60 seconds that a wait time of 45 allows with quick
  // answers.
  check.mockImplementation(() => new Promise((reply) => { setTimeout(reply, 50_000, answer(null)) }))
  await submitted(45)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(go).toHaveBeenCalledOnce()
})

test('a late success is still told', async () => {
  check.mockResolvedValue(answer(null))
  await submitted(15)
  await vi.advanceTimersByTimeAsync(15_000)
  check.mockResolvedValue(answer(true))
  await vi.advanceTimersByTimeAsync(15_000)
  // The member is led on once and told of the success once, although the portal was still
  // undecided at the first check.
  expect([go.mock.calls.length, success.mock.calls.length]).toEqual([1, 1])
})

test('two refusals show the form again as it was typed, the third leads on, and events count the tries', async () => {
  const track = vi.spyOn(mixPanelService, 'trackEvent')
  check.mockResolvedValue(answer(false))
  const { vm } = await submitted(45)
  Object.assign(vm, { username: 'ada', password: 'secret', confirmPassword: 'secret' })
  // Each round of 15 seconds brings one refusal. The first two leave the form open and are
  // followed by another submission, the third sets `isRefused` back and navigates.
  for (const isLast of [false, false, true]) {
    await vi.advanceTimersByTimeAsync(15_000)
    expect([vm.isRefused, go.mock.calls.length]).toEqual([!isLast, isLast ? 1 : 0])
    if (!isLast) void vm.submit()
  }
  // Without `showModals`, the list doesn't announce any records.
  expect(go.mock.lastCall).toEqual(['medical_connection_list', { isFinalState: true, tab: 'providers', params: expect.any(String) }, expect.anything()])
  // The portal is created by the first submission only. The two retries update it, since a second
  // create would add the same portal again.
  expect([create.mock.calls.length, update.mock.calls.length]).toEqual([1, 2])
  expect([vm.username, vm.password, vm.confirmPassword]).toEqual(['ada', 'secret', 'secret'])
  const submits = track.mock.calls.filter(([event]) => event === 'MRC - Submit Credentials')
  expect(submits.map(([, properties]) => properties?.retryCount)).toEqual([undefined, 2, 3])
})

// The columns after the name are: whether a form is opened again, the portal's verdict, how many
// success messages are due, and whether the form is left before the reply to the submission.
// Navigation is expected in none of the rows.
test.each([
  ['is still told of a success', false, true, 1], ['is led nowhere when the time is up', false, null, 0],
  ['is told of it on the form, too', true, true, 1], ['before the platform had answered is told, too', false, true, 1, true],
])('whoever has left %s', async (_, comesBack, is_valid, told, leavesAtOnce = false) => {
  check.mockResolvedValue(answer(is_valid))
  const { leave } = await submitted(45, leavesAtOnce)
  leave()
  if (comesBack) open()
  await vi.advanceTimersByTimeAsync(60_000)
  expect([success.mock.calls.length, go.mock.calls.length]).toEqual([told, 0])
})

test('a form that is opened again hears of a refusal and keeps what is typed, until other credentials are sent', async () => {
  check.mockResolvedValue(answer(null))
  const { leave } = await submitted(45)
  leave()
  const { vm } = open()
  await vi.advanceTimersByTimeAsync(0)
  // The second form didn't send anything itself. It learns of the first form's check through
  // `earlier`.
  expect(vm.earlier?.isRunning).toBe(true)
  vm.password = 'better'
  check.mockResolvedValue(answer(false))
  await vi.advanceTimersByTimeAsync(15_000)
  expect([vm.earlier?.isRunning, vm.earlier?.isRefused, vm.password]).toEqual([false, true, 'better'])
  void vm.submit()
  await vi.advanceTimersByTimeAsync(0)
  // Sending new credentials starts a check of the form's own, so the refusal of the earlier one no
  // longer shows.
  expect([vm.earlier, vm.isChecking]).toEqual([undefined, true])
})

test('after a refusal the next password replaces the first, also when an answer got lost in between', async () => {
  check.mockResolvedValue(answer(false))
  const { vm } = await submitted(45)
  await vi.advanceTimersByTimeAsync(15_000)
  // Only the next update fails, later ones get the usual reply again. So the first retry is lost
  // and the second must be another update, not a create.
  update.mockRejectedValueOnce(cut)
  await vm.submit()
  await vm.submit()
  expect([create.mock.calls.length, update.mock.calls.length]).toEqual([1, 2])
})

test('a password that was corrected after a lost answer isn’t told as sent when the portal asks for none any more', async () => {
  const notice = vi.fn()
  Orvia.rootScope.notification = { next: notice }
  create.mockRejectedValue(cut)
  const { vm } = open()
  await vi.advanceTimersByTimeAsync(0)
  // The list fails only after the form has loaded it, so after the lost answer the form can't find
  // out whether its portal was stored.
  const ask = vi.spyOn(doctorsService, 'getPortalList').mockRejectedValue(cut)
  Object.assign(vm, { username: 'ada', password: 'wrong' })
  await vm.submit()
  // An empty list now says that no portal asks for credentials. The corrected password therefore
  // has nowhere to go, and the member has to hear that it wasn't saved.
  ask.mockResolvedValue([])
  vm.password = 'right'
  await vm.submit()
  expect(create).toHaveBeenCalledOnce()
  expect(notice).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ heading: 'Your last changes weren’t saved' }))
})

test.each([
  ['portal.test.org', 'https://portal.test.org'], ['Https://portal.test.org ', 'https://portal.test.org'],
  ['http://portal.test.org', 'http://portal.test.org'], ['my doctor', undefined],
])('the portal "%s" is suggested as %s', async (typed, sent) => {
  const suggest = vi.spyOn(doctorsService, 'addUserSuggestedUrl').mockResolvedValue(undefined as never)
  const { vm } = runController(UnknownPortalLinkCtrl, { params: {}, practiceId: 4, modalInstance: { close() {} } })
  Object.assign(vm as object, { address: typed })
  await (vm as UnknownPortalLinkCtrl).send()
  // Calls were cleared before each row, so `undefined` for "my doctor" means that nothing was sent
  // at all, not that an earlier row's address is missing.
  expect(suggest.mock.lastCall?.[0].user_suggested_portal_url).toBe(sent)
})
