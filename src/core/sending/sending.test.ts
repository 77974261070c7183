/*
 * Checks what `sending` does with the answer to a change: go on with it, leave a `failure` on the
 * screen, or send a notice to a member who has left. Services are replaced by small fakes that
 * write to `dialogs` and `notices`, which are emptied before each test. An `effectScope` plays the
 * screen, and stopping it means that the member has gone. Many cases turn on a lost answer, after
 * which the change may have worked or not; `found` is the caller's way to look for it, and
 * `correct` changes what was found.
 */
import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '../orvia'
import { ApiError } from '../rest/client'
import { router } from '../router'
import { forgetMember } from '../storage/forgetWithMember'
import { isSendingFrom, rememberCutOff, sending, tellCutOff, whenSent } from './sending'
import type { LostTries } from './sending'

/**
 * The method counts as well as the status: a PUT can be made twice, so on an open screen its lost
 * answer leaves no doubt to tell of.
 */
const failed = (status: number, data: unknown = {}, method = 'POST', url = 'x') =>
  new ApiError(status, { status, data, config: { url, method, params: {} } })
Orvia.service('commonUtils', () => ({ captureException: vi.fn(), getExpectedExceptionStatusCodes: () => [502, 503, 504, -1, 0] }) as never)
/** Number of overload dialogs that the app itself has opened. */
let dialogs = 0
// A dialog counts when `isTold` is false, so whatever the screen tells itself must be passed on as
// told. Requests to 'quiet' are those of which the app says nothing.
Orvia.service('throttle', () => ({
  countFailedStatus: (_: number, __: string, isTold: boolean) => { if (!isTold) dialogs++ }, isQuiet: (url: string) => url === 'quiet',
}) as never)
const notices: string[] = []
// Heading and body become one text, such as 'Success! Sent.', which the tests compare.
Orvia.rootScope.notification = { next: (message) => { notices.push(`${message!.heading} ${message!.body}`) } }
// `vi.setSystemTime` replaces `Date` even without fake timers. This puts the real clock back, or
// the shifted time would reach the next test.
afterEach(() => { vi.useRealTimers() })
beforeEach(() => {
  notices.length = 0
  dialogs = 0
})

const IN_DOUBT = 'We’re not sure your last request went through. Please check before you try again.'

// After the title come the error, the options of `sending`, the `failure` it leaves and the texts
// that the form receives. A reason for all goes to both the screen and the form. Where neither
// gets a text, the dialog has to tell.
test.each([
  ['a refusal with a reason for a field', failed(400, { email: ['Wrong.'] }), {}, undefined, { email: 'Wrong.' }],
  ['a refusal with a reason for all', failed(400, { detail: 'Too late.' }), {}, 'Too late.', { '': 'Too late.' }],
  ['a refusal without a reason', failed(400), {}, 'Not shared.', {}],
  ['a server error', failed(500), {}, 'Not shared.', {}],
  ['an overload, of which the app tells', failed(503), {}, undefined, {}],
  ['an overload of which the app says nothing', failed(503, {}, 'GET', 'quiet'), {}, 'Not shared.', {}],
  ['an overload of another service', failed(503), { isElsewhere: true }, 'Not shared.', {}],
  ['a lost answer', failed(-1), {}, IN_DOUBT, {}],
  ['a lost answer that does no harm', failed(504), { mayRepeat: true }, undefined, {}],
  ['a lost answer to a change that can be made twice', failed(504, {}, 'PUT'), {}, undefined, {}],
  ['a status with a meaning of its own', failed(403), { outcomes: { 403: () => 'Taken.' } }, 'Taken.', {}],
] as const)('%s leaves the screen as it is and says why', async (_, error, ways, failure, atFields) => {
  const shown: Record<string, string> = {}
  const form = { fields: { email: {} }, setError: (name: string, text: string) => { shown[name] = text } }
  const sharing = sending(() => 'Not shared.', { form, ...ways })
  const then = vi.fn()
  await sharing.send(() => Promise.reject(error), then)
  expect(sharing).toMatchObject({ isSending: false, failure })
  // Members are told in one way: the dialog opens only if neither `failure` nor a field says
  // anything.
  expect(dialogs).toBe(failure || Object.keys(atFields).length ? 0 : 1)
  expect(shown).toEqual(atFields)
  expect(then).not.toHaveBeenCalled()

  if (failure === IN_DOUBT) {
    // A second tap right after the first one is ignored.
    await sharing.send(async () => 'ordered twice', then)
    // Half a second later a tap counts as a new try. Without this step the next `send` would be
    // ignored like the one before.
    vi.setSystemTime(Date.now() + 500)
  }
  await sharing.send(async () => 'answer', then)
  expect(sharing.failure).toBeUndefined()
  // Also proves that 'ordered twice' didn't get through.
  expect(then).toHaveBeenCalledExactlyOnceWith('answer')
})

test('a list that opens before a change has arrived asks again, and only then', async () => {
  const ask = vi.fn()
  // Nothing is on its way yet, so this call must not lead to `ask`.
  whenSent(ask)
  // Replaced as soon as the request starts, so that the test decides when the answer arrives.
  let arrive = () => {}
  const sent = sending(() => 'Not shared.').send(() => new Promise<void>((done) => { arrive = done }))
  whenSent(ask)
  // Gives a call that comes too early the time to show.
  await new Promise((later) => { setTimeout(later) })
  expect(ask).not.toHaveBeenCalled()
  arrive()
  await sent
  // Once, although `whenSent` was called twice: the call made before the change has no part in it.
  await vi.waitFor(() => expect(ask).toHaveBeenCalledOnce())
})

test('what another tab\'s next member cuts off is told once, after the page has started anew', () => {
  tellCutOff()
  expect(notices).toEqual([])
  rememberCutOff()
  // The first call had nothing to tell, this one tells, and the next finds it told already.
  tellCutOff()
  tellCutOff()
  expect(notices).toEqual([expect.stringContaining('Your last change may not have been saved')])
})

test('answers that are changed while they go out were not saved, and members read so', async () => {
  const answers = { pain: 1 }
  const answering = sending(() => 'Not sent.')
  // `entry` returns the same object each time, so only a comparison of contents can notice that
  // `pain` went from 1 to 2 while the request ran.
  const send = (change?: () => unknown) => answering.send(async () => { change?.() }, undefined, { entry: () => answers })
  await send()
  expect(notices).toEqual([])
  await send(() => { answers.pain = 2 })
  expect(notices).toEqual([expect.stringContaining('Your last changes weren’t saved')])
})

// The second column has one try per item, true for online; the last has the `failure` after each
// try. Offline from the start, nothing can have gone out, so no doubt arises. After [true, false]
// the doubt of the first try outlives the second, which couldn't have worked itself.
test.each([
  ['without a connection nothing can have worked', [false], undefined, [undefined]],
  ['nor is there anything to look for then', [false], () => Promise.reject(failed(-1)), [undefined]],
  ['what went out before the line broke may have worked', [true, false], undefined, [IN_DOUBT, IN_DOUBT]],
  ['also where somebody could look for it', [true, false], () => Promise.reject(failed(-1, {}, 'GET')), [IN_DOUBT, IN_DOUBT]],
])('%s', async (_, connected, found, told) => {
  const sharing = sending(() => 'Not shared.')
  const failures = []
  for (const isOnline of connected) {
    // Holds for one read of `navigator.onLine`, so each try sets its own.
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(isOnline)
    await sharing.send(() => Promise.reject(failed(-1)), undefined, { found })
    failures.push(sharing.failure)
    // Moves past the time in which a tap right after a doubtful try is ignored.
    vi.setSystemTime(Date.now() + 500)
  }
  expect([failures, dialogs]).toEqual([told, told.every(Boolean) ? 0 : 1])
})

test('what went wrong is no news any more once something else is sent from the same screen', async () => {
  // Each call makes one screen with two senders that share its scope.
  const here = () => effectScope().run(() => [sending(() => 'Not saved.'), sending(() => 'Not removed.')])!
  const [[saving, removing], [elsewhere]] = [here(), here()]
  await Promise.all([saving!, elsewhere!].map((one) => one.send(() => Promise.reject(failed(400)))))
  // `saving` and `elsewhere` have both failed by now. This clears the failure of `saving`, from
  // the same scope, and leaves the other screen's alone.
  await removing!.send(() => Promise.reject(failed(400)))
  expect([saving, removing, elsewhere].map((one) => one!.failure)).toEqual([undefined, 'Not removed.', 'Not saved.'])
})

test('a second press does nothing, another row goes out', async () => {
  const removed: number[] = []
  const scope = effectScope()
  const removing = scope.run(() => sending(() => ''))!
  const remove = (id: number) => removing.send(async () => { removed.push(id) }, undefined, { about: id })
  // Called without waiting in between, so the second call finds row 1 still on its way, while row
  // 2 is a change of its own.
  const all = [remove(1), remove(1), remove(2)]
  expect([removing.sends(1), removing.sends(3), isSendingFrom(scope)]).toEqual([true, false, true])
  await Promise.all(all)
  expect(removed).toEqual([1, 2])
  expect(isSendingFrom(scope)).toBe(false)
})

// After the title come the answer, the notices expected and, in two cases, `found`. If `found`
// gives undefined, the change surely hasn't arrived, and the page's own words replace the doubt.
// If it fails, the doubt stays.
test.each([
  ['a failure', () => Promise.reject(failed(500)), ['Something went wrong Not booked.']],
  ['a refusal and its reason', () => Promise.reject(failed(400, { time: ['It is taken.'] })), ['Something went wrong It is taken.']],
  ['a session that had ended', () => Promise.reject(failed(401)), ['Something went wrong Your session had ended, so this wasn’t sent. Please send it again.']],
  ['a failure only where it has words', () => Promise.reject(failed(418)), []],
  ['a lost answer', () => Promise.reject(failed(-1, {}, 'PUT')), [`Something went wrong ${IN_DOUBT}`]],
  ['a lost answer while nobody can look', () => Promise.reject(failed(-1)), [`Something went wrong ${IN_DOUBT}`], () => Promise.reject(failed(-1))],
  ['what hasn\'t arrived', () => Promise.reject(failed(-1)), ['Something went wrong Not booked.'], () => Promise.resolve(undefined)],
  ['success', () => Promise.resolve(), ['Success! Booked for Ben.']],
])('whoever has left hears of %s, and only what surely hasn\'t worked is kept', async (_, answer, told, found?: () => Promise<undefined>) => {
  const screen = effectScope()
  const booking = screen.run(() => sending(({ status }) => status === 418 ? undefined : 'Not booked.', { form: { fields: {}, setError() {} } }))!
  const then = vi.fn()
  const keep = vi.fn()
  const sent = booking.send(answer, then, { success: 'Booked for Ben.', found, keep })
  // The request has started but its answer isn't handled yet, so the member leaves in between.
  screen.stop()
  await sent
  expect(then).not.toHaveBeenCalled()
  // Nothing is kept where the change has worked or may have worked, as sending it again could
  // double it. The 418 shows that keeping doesn't depend on a notice: it tells nothing, yet `keep`
  // is called.
  expect(keep).toHaveBeenCalledTimes(told.some((text) => text.includes(IN_DOUBT) || text.includes('Success')) ? 0 : 1)
  expect(notices).toEqual(told)
})

test('a refusal keeps nothing once its member has gone, and a page without words for it stays silent', async () => {
  Orvia.services.appStorage.set('auth_token', 'ada')
  const keep = vi.fn()
  const screen = effectScope()
  // The page has no words for the failure, so even the text about the ended session, which a 401
  // brings in the table above, is left out.
  const sent = screen.run(() => sending(() => undefined))!.send(() => Promise.reject(failed(401)), undefined, { keep })
  screen.stop()
  // Forgets the member before the answer is handled. A 401 otherwise calls `keep`, as the table
  // above shows.
  forgetMember('expiry')
  await sent
  expect([keep.mock.calls, notices]).toEqual([[], []])
})

test('what may have worked is looked for before it is sent again', async () => {
  const then = vi.fn()
  const booking = sending(() => 'Not booked.')
  // For '9' the answer is lost; any other time fails clearly with a 500.
  const change = vi.fn((time: string) => Promise.reject<string>(failed(time === '9' ? -1 : 500)))
  const found = vi.fn<() => Promise<string | undefined>>()
  const book = (time: string) => booking.send(() => change(time), then, { found })

  // The connection is still down: `found` can't tell, so nothing is sent again.
  found.mockRejectedValueOnce(failed(-1)).mockRejectedValueOnce(failed(-1))
  await book('9')
  // Asks `found` before sending. As that fails too, the change stays at one call.
  await book('9')
  expect(change).toHaveBeenCalledOnce()

  // The lost try hadn't worked, so the change is sent.
  found.mockResolvedValueOnce(undefined)
  await book('10')
  expect(change).toHaveBeenCalledTimes(2)
  // A 500 leaves no doubt, so the next '9' goes out without a look first.
  expect(booking.failure).toBe('Not booked.')

  // The lost try had worked: its time counts, not the one chosen now.
  found.mockRejectedValueOnce(failed(-1)).mockResolvedValueOnce('9 o\'clock')
  await book('9')
  await book('11')
  expect(change).toHaveBeenCalledTimes(3)
  expect(then).toHaveBeenCalledExactlyOnceWith('9 o\'clock')

  // After a success no overload dialog opens.
  dialogs = 0
  found.mockResolvedValueOnce('8 o\'clock')
  // Here `found` succeeds right after the loss, within the same try, so one press is enough to go
  // on.
  await book('9')
  expect([then.mock.lastCall, dialogs]).toEqual([['8 o\'clock'], 0])
})

// The second column lists the names tried after 'Ada' was saved and its answer lost, the third the
// name that `then` gets.
test.each([
  ['nothing was changed: it counts', ['Ada'], 'Ada', []],
  ['something was changed: it is corrected', ['Ben'], 'Ben', []],
  ['another step was taken, which has no entry: it counts', [''], 'Ada', []],
  ['the correction fails: it is corrected by the next try, even to what was sent first', ['fails', 'Ada'], 'Ada', []],
  ['it can\'t be corrected: members read so', ['Cora'], 'Ada', [
    'Your last changes weren’t saved We saved an earlier version. Please open it and make your last changes again.',
  ]],
])('a lost try had worked, and since then %s', async (_, tries, kept, told) => {
  const saving = sending(() => 'Not saved.')
  const record = { name: '' }
  const then = vi.fn()
  let isCut = true
  // Saves the name before it fails, as when only the answer is lost.
  const change = vi.fn(async (name: string): Promise<typeof record> => {
    record.name = name
    throw failed(504)
  })
  // `found` looks for the name of its own try. When 'Ben' follows 'Ada', only the lost try's
  // `found` can hit; the new one would find nothing, and the change would go out twice.
  const save = (name: string) => saving.send(() => change(name), then, {
    entry: name ? { name } : undefined,
    // A record is searched by what was sent, and no longer matches after a correction.
    found: () => isCut ? Promise.reject(failed(-1)) : Promise.resolve(record.name === name ? record : undefined),
    // Undefined, as for 'Cora', says that the record can't be corrected. 'fails' alters the record
    // and then loses its answer, so the following 'Ada' has to be written again, although it
    // equals what was sent first.
    correct: (found) => name === 'Cora' ? undefined : (async () => {
      found.name = name
      if (name === 'fails') throw failed(504, {}, 'PUT')
      return found
    })(),
  })
  await save('Ada')
  isCut = false
  for (const name of tries) await save(name)
  // One call over all tries: whatever follows the lost one corrects the record or accepts it.
  expect(change).toHaveBeenCalledOnce()
  expect(then).toHaveBeenCalledExactlyOnceWith({ name: kept })
  expect(notices).toEqual(told)
})

test('where nobody can tell whether it has worked, members look before they try again', async () => {
  const adding = sending(() => 'Not added.')
  // Null from `found` means that it can't tell, as `additions` returns it when the first reading
  // failed. Undefined would mean that the change surely hasn't worked.
  await adding.send(() => Promise.reject(failed(-1)), undefined, { found: async () => null })
  expect(adding.failure).toBe(IN_DOUBT)
})

test('a form that opens again after another page doesn’t send once more what was lost before', async () => {
  // Lives outside the pages and is the one thing that links the two visits, as each has its own
  // scope and sender.
  const lost: LostTries = new Map()
  let isCut = true
  const add = vi.fn(() => Promise.reject<string>(failed(-1)))
  const then = vi.fn()
  async function visit() {
    const page = effectScope()
    await page.run(() => sending(() => 'Not added.', { lost }))!.send(
      add, then, { found: () => isCut ? Promise.reject(failed(-1)) : Promise.resolve('added') })
    page.stop()
  }
  await visit()
  isCut = false
  await visit()
  // The second visit looks first, finds 'added' and goes on with it, so `add` isn't called again.
  expect([add.mock.calls.length, then.mock.calls]).toEqual([1, [['added']]])
})

test('a question keeps no dialog open, and whoever has closed it hears no more of it', async () => {
  const dialog = effectScope()
  const asking = dialog.run(() => sending(() => 'Not loaded.', { isQuestion: true }))!
  const asked = asking.send(() => Promise.reject(failed(-1, {}, 'GET')))
  // A question counts as sending for its own button, but not for the dialog around it, which may
  // close.
  expect([asking.isSending, isSendingFrom(dialog)]).toEqual([true, false])
  dialog.stop()
  await asked
  // A lost change would bring a notice after the member has left; a question doesn't.
  expect(notices).toEqual([])
})

// A DELETE answered by 404 has reached its aim, so `then` runs. An own outcome for 404 takes
// precedence and makes it a failure.
test.each([
  ['counts as removed', {}, 1, undefined],
  ['doesn\'t where 404 means something else', { outcomes: { 404: () => 'Not removed.' } }, 0, 'Not removed.'],
])('what is gone already %s', async (_, ways, goesOn, told) => {
  const then = vi.fn()
  const removing = sending(() => 'Failed.', ways)
  await removing.send(() => Promise.reject(failed(404, {}, 'DELETE')), then)
  expect([then.mock.calls.length, removing.failure]).toEqual([goesOn, told])
})

test.each([
  ['gets there, and hears of it', true, 0, ['Success! Sent.']],
  ['and has to stay goes on here', false, 1, []],
] as const)('whoever is on the way to another page when the answer comes %s', async (_, arrives, goesOn, told) => {
  const page = effectScope()
  const sharing = page.run(() => sending(() => 'Not shared.'))!
  // The registry is shared by all tests and refuses a name twice, so each case registers its own.
  const name = `next_${arrives}`
  router.stateRegistry.register({ name })
  // Holds the page change until a timer fires, so the answer below comes first. False then cancels
  // the change.
  router.transitionService.onStart({ to: name }, () => new Promise((done) => { setTimeout(() => done(arrives)) }))
  router.transitionService.onSuccess({ to: name }, () => page.stop())
  const then = vi.fn()
  // A cancelled change rejects its promise, which would otherwise be reported as unhandled.
  router.stateService.go(name).catch(() => {})
  // The answer is there at once, but what follows depends on how the page change ends: a notice
  // for those who arrive, `then` for those who stay.
  await sharing.send(async () => 'answer', then, { success: 'Sent.' })
  expect(then).toHaveBeenCalledTimes(goesOn)
  expect(notices).toEqual(told)
})

test('nothing goes out twice while the page that follows is on its way', async () => {
  router.stateRegistry.register({ name: 'next_slow' })
  router.transitionService.onStart({ to: 'next_slow' }, () => new Promise((done) => { setTimeout(done, 20) }))
  const adding = sending(() => 'Not added.')
  const add = vi.fn(async () => 'added')
  const goOn = () => void router.stateService.go('next_slow')
  await adding.send(add, goOn)
  // The first answer's `goOn` has begun a page change that takes 20 ms, so this repeat is dropped.
  await adding.send(add, goOn)
  expect(add).toHaveBeenCalledOnce()
  // Lets the page change end here, so that it doesn't run on into the next test.
  await router.globals.transition?.promise
})

test('a switch, or another row, that is pressed while the next page is on its way is still sent', async () => {
  router.stateRegistry.register({ name: 'next_slower' })
  router.transitionService.onStart({ to: 'next_slower' }, () => new Promise((done) => { setTimeout(done, 20) }))
  const changing = sending(() => 'Not changed.')
  const change = vi.fn(async () => {})
  await changing.send(change)
  await changing.send(change, () => {}, { about: 1 })
  const opened = router.stateService.go('next_slower')
  // Neither this nor the next call repeats a change that leads to a page: the switch has no
  // `then`, and row 2 is another than row 1.
  void changing.send(change)
  void changing.send(change, () => {}, { about: 2 })
  // Checked without waiting: both went out at once, while the page change was still held up.
  expect(change).toHaveBeenCalledTimes(4)
  await opened
})
