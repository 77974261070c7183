import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import Preloader from './preloader.vue'

const { LOADER_DELAY, SHOW_TEXT_TIMEOUT, SWITCH_TEXT_TIMEOUT } = OV_CONSTANTS
const draw = () => mount(Preloader, {
  props: { loader: 'heart', statuses: ['a', 'b', 'c'] }, global: { mocks: { $t: (text: string) => text } },
})
beforeEach(() => { vi.useFakeTimers() })
afterEach(() => { vi.useRealTimers() })

test('a short wait shows nothing, a long one says one text after the other', async () => {
  const loader = draw()
  await vi.advanceTimersByTimeAsync(LOADER_DELAY - 1)
  expect(loader.text()).toBe('')
  await vi.advanceTimersByTimeAsync(1 + SHOW_TEXT_TIMEOUT)
  const said = []
  for (let i = 0; i < 4; i++) {
    said.push(loader.get('p').text())
    await vi.advanceTimersByTimeAsync(SWITCH_TEXT_TIMEOUT)
  }
  expect(['abca', 'bcab', 'cabc']).toContain(said.join(''))
  loader.unmount()
  expect(vi.getTimerCount()).toBe(0)
})
