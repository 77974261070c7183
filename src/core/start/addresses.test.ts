/*
 * Checks how addresses are corrected and how the router follows them. The table calls
 * `cleanAddress` with plain texts, while the later tests use `location`, `history` and the router
 * themselves. Those share one browser state, so the two router tests first open `support` as a
 * known start, and what a test changes for the others it must undo.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { Orvia } from '../orvia'
import { registerStates, router } from '../router'
import { cleanAddress, followAddress, leaveForCleanAddress } from './addresses'
import { leftForPortal } from './leftForPortal'

/**
 * Has a query of its own, so a portal error must be joined to it with "&" and not with a second
 * "?".
 */
const PORTAL = 'https://app.test/#/labs/?tab=1'

// A row holds a name, the address, the expected result and, for the portal rows, the stored page.
// In the cut-off link each "%" of the broken part becomes "%25", so "%7B%E0%A4" turns into
// "%257B%25E0%25A4", while "a%20b" can be decoded and stays.
test.each([
  ['a first visit', 'https://app.test/', 'https://app.test/#/'],
  ['doubled slashes, but for the scheme', 'https://app.test//#//login/', 'https://app.test/#/login/'],
  ['no final slash', 'https://app.test/#/login', 'https://app.test/#/login/'],
  ['no slash before the query', 'https://app.test/#/login?next=x', 'https://app.test/#/login/?next=x'],
  ['in order', 'https://app.test/#/login/?a=1', 'https://app.test/#/login/?a=1'],
  ['a query before the route', 'https://app.test/?a=1#/login/?b=2', 'https://app.test/#/login/?b=2&a=1'],
  ['an outside sign-in with its code', 'https://app.test/?code=5&state=x', 'https://app.test/#/records_transfer/?code=5&state=x'],
  ['an outside sign-in that writes blanks as "+"', 'https://app.test/?code=5&state=%7B+%7D', 'https://app.test/#/records_transfer/?code=5&state=%7B%20%7D'],
  ['an outside sign-in that leads back into a folder', 'https://app.test/app/?code=5', 'https://app.test/app/#/records_transfer/?code=5'],
  ['an outside sign-in that was refused', 'https://app.test/?error=access_denied', 'https://app.test/#/records_transfer/?error=access_denied'],
  ['a link that was cut off', 'https://app.test/#/login/?next=a%20b&params=%7B%E0%A4', 'https://app.test/#/login/?next=a%20b&params=%257B%25E0%25A4'],
  ['the end of a sentence', 'https://app.test/#/verify/u1/ok).', 'https://app.test/#/verify/u1/ok/'],
  ['a search that ends like one', 'https://app.test/#/explore/?search=Dr.', 'https://app.test/#/explore/?search=Dr.'],
  ['what a mail program has added', 'https://app.test/#/kinfold/?tab=a&amp;acceptInviteToken=I?utm_source=mail', 'https://app.test/#/kinfold/?tab=a&acceptInviteToken=I&utm_source=mail'],
  ['an address within another one', 'https://app.test/#/link-redirect/?endpoint=labs/?tab=1', 'https://app.test/#/link-redirect/?endpoint=labs/?tab=1'],
  ['an insurer\'s answer', 'https://app.test/#/callback/quenby#access_token=1', 'https://app.test/#/callback/quenby#access_token=1'],
  ['a patient portal return', 'https://app.test/#/dashboard/?hasMyChartRedirectUrl', PORTAL, PORTAL],
  ['a patient portal error', 'https://app.test/#/x/?hasMyChartRedirectUrl&myChartError=no', `${PORTAL}&myChartError=no`, PORTAL],
  ['a portal mark without a stored address', 'https://app.test/#/x/?hasMyChartRedirectUrl', 'https://app.test/#/x/?hasMyChartRedirectUrl', ''],
])('%s', (_, href, target, portal = '') => {
  expect(cleanAddress(href, portal)).toBe(target)
  // A clean address stays as it is, or the page would reload for ever.
  if (!portal) expect(cleanAddress(target)).toBe(target)
})

test.each([['another way', '#/labs', true], ['the portal\'s way back', '#/labs/?hasMyChartRedirectUrl', false]])(
  'the page to which the patient portal leads back is remembered until then: by %s', (_, route, isKept) => {
    leftForPortal.set(`${location.href.split('#')[0]}#/labs/`)
    // `replaceState` fires no `hashchange`, so the listener of `followAddress` doesn't correct
    // this address before the direct call below does.
    history.replaceState(null, '', route)
    leaveForCleanAddress()
    expect(!!leftForPortal.get()).toBe(isKept)
  })

const { globals, stateService, transitionService } = router
// Runs before the tests above as well. The pages are registered first because `followAddress`
// opens the current address at once.
beforeAll(() => {
  registerStates([{ name: 'labs', url: '/labs/' }, { name: 'support', url: '/support/' }])
  followAddress()
})

test('"Back" of the page and of the browser, pressed at once, lead to the page before and to its address', async () => {
  const press = { page: () => void stateService.go('labs'), browser: () => { location.hash = '#/labs/' } }
  for (const [first, second] of [[press.page, press.browser], [press.browser, press.page]] as const) {
    await stateService.go('support')
    let open = () => {}
    // The hook's promise holds the page change until `open()` is called, so the second press falls
    // into the first one's transition.
    const isSlow = transitionService.onFinish({}, () => new Promise<void>((done) => { open = done }))
    first()
    await vi.waitFor(() => expect(globals.transition?.to().name).toBe('labs'))
    second()
    // Gives the `hashchange` of a browser press time to be handled while the page is still
    // opening.
    await new Promise((done) => { setTimeout(done, 20) })
    open()
    await vi.waitFor(() => expect([globals.transition, globals.current.name, location.hash]).toEqual([null, 'labs', '#/labs/']))
    // Removes the hook, or the next `go('support')` would wait for an `open()` that nobody calls.
    isSlow()
  }
})

test('while the app stands still, "Back" leaves the page and all entries before it in their places', async () => {
  await stateService.go('support')
  // Setting the hash below adds one entry and undoing it adds another, hence more than `visited +
  // 1` at the end.
  const visited = history.length
  Orvia.rootScope.isAppFreezeModalOpened = true
  location.hash = '#/labs/'
  await vi.waitFor(() => expect(location.hash).toBe('#/support/'))
  expect(globals.current.name).toBe('support')
  // The page on the screen gets a new history entry. The one that the browser went to isn't replaced.
  expect(history.length).toBeGreaterThan(visited + 1)
  Orvia.rootScope.isAppFreezeModalOpened = false
})
