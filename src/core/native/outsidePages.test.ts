/*
 * Checks which browser the phone uses for addresses from `window.open`, the server and links, and
 * how the app's own links find their route. The service is initialized once, which replaces
 * `window.open` and listens for clicks on the document for all the tests. The faked shell adds
 * what it opens to `opened`, and a test takes its entry off again with `pop`, so nothing is left
 * for the next one.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '../orvia'
import '../storage/appStorage'
import { forgetStored } from '../storage/owners'
import type { InAppBrowser, NativeShell } from './bridge'
import { InAppBrowserService } from './inAppBrowserService'
import { openAddress } from './openAddress'
import { handleOpenURL } from './openUrl'

/**
 * Carries the events of the faked browser view, so that a test can send "loadstart" and "exit"
 * itself.
 */
const events = new EventTarget()
const view = {
  addEventListener: (name, listener) => events.addEventListener(name, listener as unknown as EventListener),
  removeEventListener: (name, listener) => events.removeEventListener(name, listener as unknown as EventListener),
  close: vi.fn(),
} as Partial<InAppBrowser> as InAppBrowser
const opened: unknown[][] = []
// Makes `openAddress` take its phone branches, which go through the replaced `window.open`.
Orvia.service('deviceService', () => ({ isMobileApp: true }) as never)
const service = new InAppBrowserService()
service.initialize({
  inAppBrowser: { open: (...given) => { opened.push(['over the app', ...given]); return view } },
  safariView: { isAvailable: async () => true, show: async ({ url }) => { opened.push(['system view', url]) } },
} as Partial<NativeShell> as NativeShell)

// A missing fifth argument defaults to false: the page opens over the app, with the colours added
// to its options. Null isn't false, so it means the system's view. True as the sixth wins over
// that null and leaves the options as they were.
test.each([
  ['four arguments', ['https://a.test', '_blank', 'location=no', ''],
    ['over the app', 'https://a.test', '_blank', expect.stringMatching(/^location=no,toolbarcolor=/)]],
  ['null as the fifth', ['https://a.test', '_blank', '', '', null], ['system view', 'https://a.test']],
  ['true as the sixth', ['tel:911', '_system', '', '', null, true], ['over the app', 'tel:911', '_system', '']],
])('window.open with %s', (_, given, expected) => {
  window.open(...given as Parameters<typeof window.open>)
  expect(opened.pop()).toEqual(expected)
})

// Telephone and e-mail addresses go to "_system" whatever the target. The line break inside
// "javascript" is dropped before the scheme is read, so that address is refused and nothing opens,
// as with the empty one.
test.each<[address: string, expected?: unknown[], inSystemView?: boolean]>([
  ['https://a.test', ['over the app', 'https://a.test', '_blank', expect.any(String)]],
  ['https://a.test', ['system view', 'https://a.test'], true],
  ['tel:911', ['over the app', 'tel:911', '_system', undefined]], ['mailto:a@a.test', ['over the app', 'mailto:a@a.test', '_system', undefined]],
  ['java\nscript:alert(1)', undefined], ['', undefined],
])('an address of the server on the phone: %s', (address, expected, inSystemView) => {
  expect(openAddress(address, undefined, inSystemView)).toBe(!!expected)
  expect(opened.pop()).toEqual(expected)
})

// These rows have to run before `IS_ANDROID` is set below: while it is unset, links open in the
// system's view. The click lands on the `<b>` inside the link, so the service has to look for the
// link around it.
test.each([
  ['a link in a new window', '<a href="https://a.test/" target="_blank"><b>x</b></a>', ['system view', 'https://a.test/']],
  ['an e-mail address in a new window, which no browser can show', '<a href="mailto:a@a.test" target="_blank"><b>x</b></a>',
    ['over the app', 'mailto:a@a.test', '_system', undefined]],
  ['a link in the same window', '<a href="#x"><b>x</b></a>', undefined],
])('%s', (_, html, expected) => {
  document.body.innerHTML = html
  // If the link itself were clicked, the test's browser would follow it.
  const click = Object.defineProperty(new MouseEvent('click', { cancelable: true }), 'target', { value: document.querySelector('b') })
  document.dispatchEvent(click)
  // The click is cancelled just when the service opens the link. The link without a new window
  // keeps its normal effect.
  expect([opened.pop(), click.defaultPrevented]).toEqual([expected, !!expected])
})

// The ending counts in capitals, too, and at the end of a query.
test.each([
  [true, 'https://a.test/Plan.PDF', true], [true, 'https://a.test/?id=1&name=A+b%20c.pdf', true],
  [false, 'https://a.test/a.pdf', false], [true, 'https://a.test/', false],
])(
  'on Android (%s) the document viewer shows %s: %s', (isAndroid, address, isWrapped) => {
    Orvia.rootScope.IS_ANDROID = isAndroid
    const opened = service.checkPdf(address)
    // Reading the parameter decodes it once. Getting the same address back shows that its own "&",
    // "+" and "%20" were encoded and didn't split or change it.
    expect(isWrapped ? new URL(opened).searchParams.get('url') : opened).toBe(address)
  })

test('a flow that leads back to the app closes its browser, once, and nobody is signed out meanwhile', () => {
  const onReturn = vi.fn()
  const inFront = vi.fn()
  Orvia.listen('usingSdk', inFront)
  service.openUntil('https://portal.test', (address) => address.startsWith('https://app.test/'), onReturn)
  // The first address names the app only within its query, so it doesn't lead back. The second
  // closes the browser. The third comes after the listener was removed and is ignored.
  for (const url of ['https://portal.test/?to=https://app.test/', 'https://app.test/a', 'https://app.test/b']) {
    events.dispatchEvent(Object.assign(new Event('loadstart'), { url }))
  }
  expect(onReturn.mock.calls).toEqual([['https://app.test/a']])
  expect(view.close).toHaveBeenCalledOnce()
  // The faked `close` sends no event, so send the "exit" that lifts the hold on the idle sign-out.
  events.dispatchEvent(new Event('exit'))
  expect(inFront.mock.calls).toEqual([[true], [false]])
})

test('a link of the app\'s own scheme opens its route, even as a session ends; of two the later one', () => {
  vi.useFakeTimers()
  location.hash = ''
  // Web addresses aren't links of the app's own scheme, so no route is stored.
  handleOpenURL('https://a.test/labs/')
  vi.runAllTimers()
  expect(location.hash).toBe('')

  handleOpenURL('orvia://labs/')
  // Replaces the stored route before the first timer runs. That timer opens this route and removes
  // it, and the second timer finds nothing.
  handleOpenURL('orvia://find_a_doctor/?q=1')
  // The route is stored for the device, so it outlasts the values of a visitor.
  forgetStored('visitor')
  vi.runAllTimers()
  expect(location.hash).toBe('#/find_a_doctor/?q=1')
  vi.useRealTimers()
})
