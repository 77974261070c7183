import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import type { PushHandlers } from './bridge'
import { PushNotificationService } from './pushNotificationService'

const { NOTIFICATION_CLEAR_TIMEOUT } = OV_CONSTANTS
const open = vi.fn(() => {
  let close!: () => void
  const result = new Promise<void>((resolve) => { close = resolve })
  return { result, close, dismiss: close }
})
const stand = (name: string, service: object) => Orvia.service(name as never, () => service as never)
stand('modalService', { open })
stand('commonUtils', { updateBodyClass: () => {} })

let service: PushNotificationService
const shown = () => service.activeNotifications.map(({ title }) => title).join('')
const receive = (...titles: string[]) => {
  for (const title of titles) service.newNotification({ title, text: '', redirectURL: '' })
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  service = new PushNotificationService(Orvia.services)
})
afterEach(() => { vi.useRealTimers() })

test('three banners show, the newest first; the others wait until one has had its time', async () => {
  receive('a')
  vi.advanceTimersByTime(1_000)
  receive('b', 'c', 'd', 'e')
  expect(shown()).toBe('cba')

  vi.advanceTimersByTime(NOTIFICATION_CLEAR_TIMEOUT - 1_001)
  service.refreshBuffer()
  expect(shown()).toBe('cba')
  vi.advanceTimersByTime(1)
  service.refreshBuffer()
  expect(shown()).toBe('ecb')
  expect(open).toHaveBeenCalledTimes(1)
})

test('the dialog closes with the last banner and opens again with the next', async () => {
  receive('a')
  service.activeNotifications.splice(0, 1)
  service.refreshBuffer()
  await vi.advanceTimersByTimeAsync(0)
  receive('b')
  expect([shown(), open.mock.calls.length]).toEqual(['b', 2])
})

test('the app shows what arrives in front of members, and opens only what they tapped elsewhere', async () => {
  let phone!: PushHandlers
  const start = async (_: string, handlers: PushHandlers) => { phone = handlers }
  const push = { start, getIds: async () => ({ userId: 'u' }) }
  await service.initialize({ push } as never)
  const message = { title: 'a', body: 'text', additionalData: { redirect_url: '/labs/' } }

  phone.onReceived({ ...message, body: '' })
  expect(shown()).toBe('')
  phone.onReceived(message)
  expect(service.activeNotifications[0]).toMatchObject({ title: 'a', text: 'text', redirectURL: '/labs/' })

  phone.onOpened(message, true)
  expect(location.hash).toBe('')
  phone.onOpened(message, false)
  expect(location.hash).toBe('#/labs/')
})
