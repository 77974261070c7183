/*
 * Drives the real router through small routes and checks where "Back" leads, what a page gets
 * back, and when it counts as opened anew. `openPage` leaves a way back in the address, while the
 * plain `leaveFor` calls start without one. Values that a route has only in `params` travel in
 * memory, so the tests compare the address, the router's current parameters and the decoded way
 * back. The router, the browser history and that memory are shared by all tests, so each begins by
 * forgetting the member and going to `labs`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { isBackAtStep, isOpenedAnew } from './backBySteps'
import { noteInAddress } from './noteInAddress'
import { leadBack, leaveFor, openPage, openPath } from './openPage'
import { registerStates, router } from './router'
import { forgetMember } from './storage/forgetWithMember'
import './storage/appStorage'
import { decodeParams, encodeParams, readWayBack, startOfFlow } from './wayBack'

// `report` stands in `params` but not in the `url`, which makes it a value handed over in memory.
// Its default is null, so a `lab_detail` that has lost its report shows null, while routes without
// that parameter show undefined.
registerStates([
  { name: 'labs', url: '/labs/?params&search' },
  { name: 'lab_detail', url: '/lab/?params&scrollOffset', params: { report: null } },
  { name: 'support', url: '/support/?params&next' },
  { name: 'add_medicine', url: '/add/?params' },
  { name: 'login', url: '/login/?params&next' },
])
const report = { id: 7, name: 'Iron' }
const here = () => [router.globals.current.name, router.globals.params.report, router.globals.params.search]

// Forgetting empties the reports kept in memory, which a test before may have left under the same
// address. `labs` is then opened without a way back, but with a search that later steps can
// recognise.
beforeEach(async () => {
  forgetMember('sign-out')
  await leaveFor<string>('labs', { search: 'iron' })
})

test('"Back" leads over several pages, and to each as it was left', async () => {
  await openPage('lab_detail', { report })
  await openPage('support')
  // The way back to the report's page is in this address, but the report itself mustn't be.
  expect(location.hash).not.toContain('Iron')
  await leadBack('login')
  expect(here()).toEqual(['lab_detail', report, undefined])
  await leadBack('login')
  expect(here()).toEqual(['labs', undefined, 'iron'])
  // `labs` was opened without a way back, so here the argument decides. The calls above pass
  // `login`, which would show up if the way back were lost.
  await leadBack('support')
  expect(here()[0]).toBe('support')
})

test('a page that was opened by two presses is left by one "Back"; another record of the same page isn\'t that page', async () => {
  await openPage('lab_detail', { report })
  // Same route, but a different report. Each of the two pages has its own way back in its address,
  // and memory is kept by address, so neither report replaces the other.
  await openPage('lab_detail', { report: { id: 8 } })
  await openPage('support')
  await openPage('support')
  await leadBack('login')
  expect(here()).toEqual(['lab_detail', { id: 8 }, undefined])
  await leadBack('login')
  expect(here()).toEqual(['lab_detail', report, undefined])
})

test('what a page notes as it opens makes no other page of it, and a search does', async () => {
  await openPage('support')
  await openPage('labs')
  // With `true` the note belongs to the opening of the page. Opening `labs` once more then adds no
  // level, and "Back" still leads to `support`.
  await noteInAddress({ search: 'all' }, true)
  await openPage('labs')
  expect(readWayBack().back).toBe('support')
  // Without `true` the new search makes it a page of its own, so opening `labs` again adds a level
  // that holds this search.
  await noteInAddress({ search: 'iron' })
  await openPage('labs')
  expect(readWayBack()).toMatchObject({ back: 'labs', params: { search: 'iron' } })
})

test('the browser\'s own "Back" finds what the page was handed, too', async () => {
  await openPage('lab_detail', { report })
  const address = location.hash
  await leaveFor('support')
  // Setting the address by hand gives the router nothing but the text. The report can only return
  // through the `onStart` hook, which looks it up by address.
  location.hash = address
  router.urlService.sync()
  await vi.waitFor(() => expect(here()).toEqual(['lab_detail', report, undefined]))
})

test('what a page is handed comes from no link, and not to the next member', async () => {
  const invented = { back: 'lab_detail', params: { report: { id: 7, name: 'Invented' }, scrollOffset: '9' } }
  // `encodeWayBack` would drop the report before it reached the address, so the forged record is
  // encoded directly. On reading, `scrollOffset` stays because it is part of the route's `url`,
  // and `report` is left out.
  await leaveFor('support', { params: encodeParams(invented) })
  expect(readWayBack().params).toEqual({ scrollOffset: '9' })

  await leaveFor('labs')
  await openPage('lab_detail', { report })
  await openPage('support')
  // This clears the memory while the address keeps the way back: the page is still found, but
  // opens with the default null in place of the report.
  forgetMember('switch')
  await leadBack('labs')
  expect(here()).toEqual(['lab_detail', null, undefined])
})

test('a flow returns to the page that began it, whatever was opened on the way', async () => {
  await openPage('add_medicine')
  // `waits` starts the flow: the level that leads back to `add_medicine` gets `finalSuccessState`.
  // The level added by `support` only inherits `successState`, so `startOfFlow` has to go one
  // level up to find the start.
  await openPage('labs', {}, { waits: true })
  await openPage('support')
  expect(startOfFlow()).toMatchObject({ back: 'add_medicine', successState: 'add_medicine' })
  expect(readWayBack()).toMatchObject({ back: 'labs', successState: 'add_medicine' })
  // The menu leads out of the flow, and "Back" leads into it again.
  await openPage('lab_detail', {}, { endsFlow: true })
  await openPage('labs')
  // The empty `successState` is inherited from the page opened by the menu. It stops the search in
  // `startOfFlow`, which would otherwise go on up to the old flow.
  expect([startOfFlow(), readWayBack().successState]).toEqual([undefined, ''])
  // Two steps lead from `labs` over `lab_detail` to `support`, whose own address still has the
  // levels of the flow.
  await leadBack('login')
  await leadBack('login')
  expect(startOfFlow()).toMatchObject({ back: 'add_medicine' })
})

test.each<[string, boolean, () => unknown]>([
  ['opens a page', true, () => openPage('support').then(() => openPage('add_medicine'))],
  ['opens it through one that only leads on', true, () => leaveFor('support').then(() => leaveFor('add_medicine', {}, { replace: true }))],
  ['is led back to it', false, () => openPage('support').then(() => leadBack('login'))],
  ['goes back to it by the browser\'s own button', false, async () => {
    await openPage('support')
    history.back()
    // `history.back()` takes effect later, so wait for the address before the router is told to
    // read it.
    await vi.waitFor(() => expect(location.hash).toContain('/add/'))
    router.urlService.sync()
  }],
  ['presses once more on what led there', false, () => openPage('add_medicine')],
  ['opens it by the menu, from one of its steps', true, () => {
    history.replaceState({ ...history.state, isOfSteps: true }, '')
    return openPage('add_medicine', {}, { reload: true })
  }],
])('whoever %s begins anew there, however fast: %s', async (_, isAnew, move) => {
  // Time stands still during the moves, so the outcome can't depend on how many milliseconds lie
  // between two of them.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now())
  await openPage('add_medicine')
  await move()
  await vi.waitFor(() => expect(router.globals.current.name).toBe('add_medicine'))
  await noteInAddress({ params: undefined })
  clock.mockRestore()
  expect([isOpenedAnew(), isBackAtStep()]).toEqual([isAnew, false])
})

test.each([['add_medicine', false], ['support', true]])(
  'a reload that fails at first, which the browser takes for a new page, opens none anew; where %s was left: %s', async (left, isAnew) => {
    await leaveFor<string>(left)
    dispatchEvent(new Event('pagehide'))
    // Without its state the history entry looks like one the browser has just made. Resetting the
    // modules then drops all they held in variables, as a reload does, so the new router needs its
    // routes again.
    history.replaceState(null, '')
    vi.resetModules()
    const [steps, pages, states] = await Promise.all([import('./backBySteps'), import('./openPage'), import('./router')])
    states.registerStates([{ name: 'add_medicine', url: '/add/?params' }])
    await pages.leaveFor('add_medicine')
    expect(steps.isOpenedAnew()).toBe(isAnew)
  })

test('an address that the platform names leads back here; the page wanted after signing in travels along', async () => {
  openPath('/support/?topic=1')
  // Read without waiting: the address has to be set by the time `openPath` returns.
  expect(decodeParams(new URLSearchParams(location.hash.split('?')[1]).get('params'))).toMatchObject({ back: 'labs', params: { search: 'iron' } })
  await leaveFor('login', { next: 'labs' })
  await openPage('support')
  expect(router.globals.params.next).toBe('labs')
})

test('a link may name the page to go back to and nothing of it', async () => {
  // `wayBackIn` takes an empty record for the null, so `labs` opens without the search it had
  // before.
  await leaveFor('support', { params: encodeParams({ back: 'labs', params: null }) })
  await leadBack('login')
  expect(here()).toEqual(['labs', undefined, undefined])
})

// These fail in different ways: "%" can't be decoded, "{" can't be parsed, and "null", "5" and
// "[1]" are valid JSON but no records.
test.each([undefined, '', 'null', '5', '[1]', '{', '%'])('what can\'t be a way back, such as "%s", counts as none', (text) => {
  expect(decodeParams(text)).toEqual({})
})
