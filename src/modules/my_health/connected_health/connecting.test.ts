import { beforeEach, expect, test, vi } from 'vitest'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import { forgetMember } from '@/core/storage/forgetWithMember'
import '@/core/native/inAppBrowserService'
import '@/services'
import '@/shared/filters/toTitleCase'
import './dodirUPIService'
import type { ConnectedSources } from './dodirUPIService'

const { appStorage, commonUtils, deviceService, Divurodarez, dodirUPIService, inAppBrowserService } = Orvia.services
const HOST = configConstant.DODIRU_CONNECT_URL
const [close, finish] = [vi.fn(), vi.fn()]
const post = vi.fn()
vi.spyOn(Divurodarez, 'one').mockReturnValue({ inBackground: () => ({ post }) } as never)
// Frames that fetch no pages.
const create = document.createElement.bind(document)
vi.spyOn(document, 'createElement').mockImplementation((name: string) => create(name === 'iframe' ? 'div' : name))

beforeEach(() => {
  vi.clearAllMocks()
  forgetMember('sign-out')
  appStorage.set('auth_token', 'ada')
  appStorage.set('user_info', { uuid: 'ada', human_api_email: 'ada+1@sample.test' })
  dodirUPIService.setFunctionPointers(close, finish)
})

test('in the browser the connect page stands over the app, and only its own messages count', () => {
  const frame = () => document.querySelector<HTMLIFrameElement>('#human-connect')
  const tell = (message: object, origin = new URL(HOST).origin) =>
    window.dispatchEvent(new MessageEvent('message', { data: JSON.stringify(message), origin }))
  const token = { humanId: 'h', sessionToken: 's-1' }

  tell({ type: 'hapi-connect-close' })
  dodirUPIService.humanConnect('wellness')
  expect(frame()!.src).toMatch(`${HOST}embed?clientUserId=ada%2B1%40sample.test&clientId=&lang=en&style=`)
  tell({ type: 'hapi-connect-finish', token }, 'https://elsewhere.example')
  expect([frame(), close.mock.calls, finish.mock.calls]).toEqual([expect.anything(), [], []])

  tell({ type: 'hapi-connect-open', token })
  tell({ type: 'hapi-connect-popup-iframe', url: 'javascript:alert(1)' })
  expect(document.querySelector('#hapi-popup-iframe')).toBeNull()
  tell({ type: 'hapi-connect-finish', token })
  expect([frame(), finish.mock.calls]).toEqual([null, [[null, token]]])

  dodirUPIService.humanConnect('medical')
  expect(frame()!.src).toContain('&sessionToken=s-1&lang=')
  forgetMember('switch')
  expect([frame(), localStorage.getItem('humanapiSessionToken')]).toEqual([null, null])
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
  listeners.exit!({ url: '' })
  expect(close).toHaveBeenCalledTimes(closed)
  expect(finish.mock.calls).toEqual(result ? [[undefined, result]] : [])
})

test('what the aggregator knows a member by is never written into the next one’s session', async () => {
  const known = () => appStorage.get<UserInfo>('user_info')?.human_api_public_token
  post.mockResolvedValue({ human_api_public_token: 'public' })
  const connecting = dodirUPIService.dodirUPIConnect({})
  appStorage.set('auth_token', 'ben')
  await connecting
  expect(known()).toBeUndefined()
  await dodirUPIService.dodirUPIConnect({})
  expect(known()).toBe('public')
})

test.each([
  ['the first of two new devices', { new_added_sources: [2, 1], reconnected_sources: [3] }, 'Tempo Band'],
  ['one that is back', { new_added_sources: [], reconnected_sources: [1] }, 'Stride Watch'],
  ['none that has gone since', { new_added_sources: [9], reconnected_sources: [1] }, undefined],
])('members are thanked for %s', async (_, changes, name) => {
  const toast = vi.spyOn(commonUtils, 'showSuccessToast').mockImplementation(() => {})
  const connected_sources = ['stride watch', 'tempo band'].map((source, index) =>
    ({ id: index + 1, connected: true, source: { name: source, source: 'hapi' } }))
  post.mockResolvedValue({ connected_sources, ...changes } as ConnectedSources)
  await dodirUPIService.getDodirUPISources()
  expect(toast.mock.calls.map(([text]) => text)).toEqual(name ? [expect.stringContaining(name)] : [])
})
