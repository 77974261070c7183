/*
 * Tests connecting devices through the real `dodirUPIService`, in the browser and on the phone,
 * with REST calls, iframes and the phone's browser window replaced. The tests share the services'
 * state and the mocks for answers and callbacks, and a member with a known e-mail is set up before
 * each. They check the address opened, the callback reached, the stored token and the thank-you
 * toast.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import { provideFiles } from '@/core/screens'
import { forgetMember } from '@/core/storage/forgetWithMember'
import '@/core/native/inAppBrowserService'
import '@/services'
import '@/shared/commonUtils/later'
import { behaviours } from '@/shared/behaviours'
import '@/shared/filters/toTitleCase'
import ConnectPage from './connect_page.vue'
import './dodirUPIService'
import type { ConnectedSources } from './dodirUPIService'

const { appStorage, commonUtils, deviceService, Divurodarez, dodirUPIService, inAppBrowserService, modalService } = Orvia.services
const HOST = configConstant.DODIRU_CONNECT_URL
const [close, finish] = [vi.fn(), vi.fn()]
const [ask, post] = [vi.fn(), vi.fn()]
// Any path gets the same two mocks, so answers are set by the order of calls and not by endpoint.
vi.spyOn(Divurodarez, 'one').mockReturnValue({ post, inBackground: () => ({ ask }) } as never)
provideFiles({ template: () => async () => ({ default: {} }), controller: () => undefined })
// Create divs in place of iframes, so that no pages are fetched.
const create = document.createElement.bind(document)
// `create` was bound before this spy; calling `document.createElement` in here would recurse
// without end.
vi.spyOn(document, 'createElement').mockImplementation((name: string) => create(name === 'iframe' ? 'div' : name))

beforeEach(() => {
  // Empties the recorded calls but keeps the implementations, so the spies set up above still
  // hold.
  vi.clearAllMocks()
  forgetMember('sign-out')
  appStorage.set('auth_token', 'ada')
  appStorage.set('user_info', { uuid: 'ada', human_api_email: 'ada+1@sample.test' })
  // Comes after `forgetMember`, as the service's `forget` clears both callbacks.
  dodirUPIService.setFunctionPointers(close, finish)
})

test('in the browser the connect page stands over the app, and only its own messages count', async () => {
  const open = vi.spyOn(modalService, 'open')
  const openPage = async () => {
    dodirUPIService.humanConnect('wellness')
    const { resolve } = open.mock.lastCall![0] as { resolve: { address: string, title: string } }
    const { instance } = modalService.stack.at(-1)!
    const page = mount(ConnectPage, { props: { vm: { ...resolve, ...instance } as never }, global: { mocks: { $t: String }, plugins: [behaviours], stubs: ['preloader'] } })
    return { page, address: resolve.address }
  }
  const tell = async (message: object, origin = new URL(HOST, location.href).origin) => {
    window.dispatchEvent(new MessageEvent('message', { data: JSON.stringify(message), origin }))
    await flushPromises()
  }
  const token = { humanId: 'h', sessionToken: 's-1' }

  const { address, page } = await openPage()
  // `toMatch` looks for a string literally, so the question mark is no pattern. The plus sign must
  // arrive as %2B, since a bare one in a query can be read as a space.
  expect(address).toMatch(`${HOST}embed?clientUserId=ada%2B1%40sample.test&lang=en&style=`)
  await tell({ type: 'hapi-connect-finish', token }, 'https://elsewhere.example')
  await tell({ type: 'hapi-connect-open', token })
  await tell({ type: 'hapi-connect-popup-iframe', url: 'javascript:alert(1)' })
  expect([page.find('#hapi-popup-iframe').exists(), finish.mock.calls]).toEqual([false, []])
  await tell({ type: 'hapi-connect-finish', token })
  expect([finish.mock.calls, close.mock.calls]).toEqual([[[null, token]], []])
  page.unmount()

  const next = await openPage()
  expect(next.address).toContain('&sessionToken=s-1&lang=')
  // The page also opens without a token.
  await tell({ type: 'hapi-connect-open', token: null })
  expect(next.page.find('.connect-page__waiting').exists()).toBe(false)
  await tell({ type: 'hapi-connect-close' })
  expect(close).toHaveBeenCalledOnce()

  // The dialog closes by another page, then by sign-out.
  await openPage()
  modalService.dismissAll()
  await flushPromises()
  expect(close).toHaveBeenCalledTimes(2)
  await openPage()
  modalService.dismissAll()
  // Removed before the promises are flushed, so the member is gone by the time the dismissal is
  // handled, and the count stays at 2.
  appStorage.remove('auth_token')
  await flushPromises()
  expect(close).toHaveBeenCalledTimes(2)
})

test.each<[string, string[], closed: number, result?: object]>([
  ['finishes', [`${HOST}blank/hc-finish?human_id=h&client_id=c&session_token=a%2Fb`], 0, { humanId: 'h', clientId: 'c', sessionToken: 'a%2Fb' }],
  ['gives up', [`${HOST}embed`, `${HOST}blank/hc-close`], 1],
  ['closes the browser', [], 1],
])('on the phone a member %s', (_, pages, closed, result) => {
  vi.spyOn(deviceService, 'isMobileApp', 'get').mockReturnValue(true)
  const listeners: Record<string, ((event: { url: string }) => void) | undefined> = {}
  const view = {
    addEventListener: (name: string, listener: () => void) => { listeners[name] = listener },
    removeEventListener: (name: string) => { delete listeners[name] }, close: vi.fn(),
  }
  const open = vi.spyOn(inAppBrowserService, 'openInAppWindow').mockReturnValue(view as never)
  dodirUPIService.humanConnect('wellness')
  expect(open.mock.calls[0]![0]).toMatch(/clientUserId=ada%2B1%40sample\.test&.*close_url=.*hc-close&$/)
  for (const url of pages) listeners.loadstart?.({ url })
  // The fake window's `close` fires no event, so the test sends `exit` itself, even after a
  // finish. There the service's `hasFinished` keeps `close` at 0 calls; after hc-close, or with no
  // page at all, it is called once.
  listeners.exit!({ url: '' })
  expect(close).toHaveBeenCalledTimes(closed)
  // On the phone the error argument is undefined, in the browser null. `a%2Fb` stays encoded, as
  // the service cuts values out of the address without decoding them.
  expect(finish.mock.calls).toEqual(result ? [[undefined, result]] : [])
})

test('the aggregator knows the member again, though the platform has no new token for it', async () => {
  // The order matters: the first answer stores 'known', and the empty object and null then fall
  // back to the token in `user_info`.
  for (const answer of [{ human_api_public_token: 'known' }, {}, null]) {
    post.mockResolvedValueOnce(answer)
    await dodirUPIService.dodirUPIConnect({ humanId: 'h' })
    expect(appStorage.get('user_info')).toMatchObject({ uuid: 'ada', human_api_public_token: 'known' })
  }
})

test.each([
  ['the first of two new devices', { new_added_sources: [2, 1], reconnected_sources: [3] }, 'Tempo Band'],
  ['one that is back', { new_added_sources: [], reconnected_sources: [1] }, 'Stride Watch'],
  ['none that has gone since', { new_added_sources: [9], reconnected_sources: [1] }, undefined],
  ['none, where there is nothing in place of a list', { new_added_sources: null, reconnected_sources: null }, undefined],
])('members are thanked for %s, once', async (_, changes, name) => {
  const toast = vi.spyOn(commonUtils, 'showSuccessToast').mockImplementation(() => {})
  // Ids follow the position: stride watch is 1, tempo band 2. So `[2, 1]` gives thanks for the
  // Tempo Band, the first id listed.
  const connected_sources = ['stride watch', 'tempo band'].map((source, index) =>
    ({ id: index + 1, connected: true, source: { name: source, source: 'hapi' } }))
  // The service must drop the null entry, or its search by id would fail on it.
  ask.mockResolvedValue({ connected_sources: [null, ...connected_sources], ...changes } as ConnectedSources)
  post.mockResolvedValueOnce({})
  // Connecting empties the ids noted for ada, so each case starts afresh. The first read then
  // notes all new ids, even unannounced ones: of 9 and 1 only 9 is looked up, in vain, and 1 stays
  // silent on later reads.
  await dodirUPIService.dodirUPIConnect({ humanId: 'h' })
  await dodirUPIService.getDodirUPISources()
  // The platform may list the same sources as new again, even after another member has connected one.
  await dodirUPIService.getDodirUPISources()
  post.mockResolvedValueOnce({})
  appStorage.set('user_info', { uuid: 'ben' })
  // Empties ben's noted ids only; ada's stay, so her next read finds nothing new.
  await dodirUPIService.dodirUPIConnect({ humanId: 'b' })
  appStorage.set('user_info', { uuid: 'ada' })
  await dodirUPIService.getDodirUPISources()
  expect(toast.mock.calls.map(([text]) => text)).toEqual(name ? [expect.stringContaining(name)] : [])
})
