/*
 * Drives the picker with fake timers to check that a run of keystrokes leads to one request, sent
 * after the pause, and that ending the scope cancels a search still waiting.
 */
import { flushPromises } from '@vue/test-utils'
import { afterAll, expect, test, vi } from 'vitest'
import '@/services'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { runController } from '@/core/screens'
import '../../insurance/payorService'
import { InsurancePlanPayorModalCtrl } from './InsurancePlanPayorModalCtrl'

vi.useFakeTimers()
afterAll(() => { vi.useRealTimers() })

test('insurers are asked for once typing has paused, and nobody reads before that there are none', async () => {
  const ask = vi.spyOn(Orvia.services.payorService, 'getPayorTypeAhead').mockResolvedValue({ results: [] } as never)
  const { scope, vm } = runController(InsurancePlanPayorModalCtrl, { modalFor: 'PAYOR' } as never)
  const picker = vm as InsurancePlanPayorModalCtrl
  const type = (...texts: string[]) => {
    for (const text of texts) {
      picker.search = text
      picker.onType()
      // Each pause is one millisecond short of the delay, so the next keystroke arrives just
      // before the search would start.
      vi.advanceTimersByTime(OV_CONSTANTS.TYPEAHEAD_SEARCH_DEBOUNCE - 1)
    }
  }
  await flushPromises()
  // Drops any request made while setting up, so that only those caused by typing are counted.
  ask.mockClear()
  type('c', 'co', 'cor')
  expect([picker.isTyping, ask.mock.calls]).toEqual([true, []])
  vi.advanceTimersByTime(1)
  await flushPromises()
  expect([picker.isTyping, ask.mock.calls]).toEqual([false, [[{ search: 'cor' }]]])
  type('corw')
  // The wait begun by "corw" must end with the scope, which leaves the count at one.
  scope.stop()
  vi.runAllTimers()
  await flushPromises()
  expect(ask).toHaveBeenCalledOnce()
})
