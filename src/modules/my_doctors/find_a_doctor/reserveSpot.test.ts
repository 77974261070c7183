/*
 * Checks what reserving does when the address of a partner's booking page can't be fetched. Two
 * clicks must cause a single request, and its failure must open the booking dialog once, or not at
 * all if the surrounding scope has ended.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { PARTNER_PAGE } from './careResult'
import type { CareResult } from './careResult'
import { resultActions } from './resultActions'

const { doctorsService, modalService } = Orvia.services

test.each([
  ['once for whoever waits', false, 1], ['not at all over the page that a member has gone on to', true, 0],
])('where urgent care has no page of its own the booking opens %s', async (_, leaves, times) => {
  vi.clearAllMocks()
  // Kept outside the promise so that the test decides when the request fails: after both clicks
  // and, in the second case, after the scope has stopped.
  let refuse!: (error: object) => void
  vi.spyOn(window, 'open').mockReturnValue(null)
  const ask = vi.spyOn(doctorsService, 'facilityDetail').mockReturnValue(new Promise((_, failed) => { refuse = failed }))
  const open = vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.resolve() } as never)
  const scope = effectScope()
  const actions = scope.run(() => resultActions(Orvia.services, () => ({ context: {}, form: {}, request: {} }) as never))!
  const result = { key: 'BHM38', isFacility: true, details: { name: 'Southside', alias: 'BHM38', bookingUrl: PARTNER_PAGE } } as CareResult
  actions.reserve(result)
  actions.reserve(result)
  // Stopping the scope stands for leaving the page while the request is pending.
  if (leaves) scope.stop()
  refuse({ status: 500 })
  await flushPromises()
  expect([ask.mock.calls.length, open.mock.calls.length]).toEqual([1, times])
  scope.stop()
})
