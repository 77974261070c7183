import { afterEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import { EmailStoreService } from './emailStoreService'
import './nativeStorageService'
import '../storage/appStorage'

const kept = new Map<string, unknown>()
const nativeStorage = {
  getItem: async (key: string) => { if (kept.has(key)) return kept.get(key); throw { code: 2 } },
  setItem: async (key: string, value: unknown) => { kept.set(key, value) },
  remove: async (key: string) => { kept.delete(key) },
}
Orvia.service('deviceService', () => ({ isMobileApp: true, ready: Promise.resolve({ nativeStorage }) }) as never)

afterEach(() => { vi.useRealTimers() })

test.each([[-1, 'ada@sample.test', 2], [1, undefined, 0]])(
  'the phone forgets the e-mail when its time is up (%i s)', async (seconds, email, left) => {
    vi.useFakeTimers({ now: new Date(2026, 5, 1, 12) })
    const store = new EmailStoreService(Orvia.services)
    await store.saveEmail('ada@sample.test')
    vi.advanceTimersByTime((OV_CONSTANTS.numericConstants.USERNAME_COOKIE_AGE + seconds) * 1_000)

    const offered = vi.fn()
    void store.getEmail().then(offered)
    await vi.advanceTimersByTimeAsync(10)
    expect(offered.mock.calls[0]?.[0]).toBe(email)
    expect(kept.size).toBe(left)
  })
