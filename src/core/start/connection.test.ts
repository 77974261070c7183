import { expect, test, vi } from 'vitest'
import { askToLeave } from '../askToLeave'
import { Orvia } from '../orvia'
import { watchPhoneConnection } from './connection'

const throttle = { isEssentialApiFailing: () => true, goToNoConnection: vi.fn(), openNoConnectionModalOnce: vi.fn() }
const stand = (name: string, service: object) => Orvia.service(name as never, () => service as never)
stand('throttle', throttle)
stand('networkService', { online: true })
stand('deviceService', { isMobileApp: true, ready: Promise.resolve() })

test('a lost connection leaves a page alone while something is typed there', async () => {
  let isTyped = true
  askToLeave(() => isTyped)
  watchPhoneConnection()
  await Promise.resolve()

  window.dispatchEvent(new Event('offline'))
  expect([throttle.goToNoConnection, throttle.openNoConnectionModalOnce].map(({ mock }) => mock.calls.length)).toEqual([0, 1])
  isTyped = false
  window.dispatchEvent(new Event('offline'))
  expect([throttle.goToNoConnection, throttle.openNoConnectionModalOnce].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
})
