/*
 * Checks, against a mocked prescription service, that the plan preselected by default gets a
 * price, and that choosing another plan removes that price even if the new request fails.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import type { Services } from '@/core/orvia'
import { planPrices } from './planPrices'

test('what one plan pays never stands beside another, even when that one\'s price doesn\'t come', async () => {
  const [gold, silver] = [{ name: 'PPO Gold $1,750', external_id: 'G' }, { name: 'HMO Silver', external_id: 'S' }]
  const getRtpbcInfo = vi.fn().mockResolvedValue({ coverage_price: { patient_responsibility: 10 } })
  const prescriptionService = { getRtpbcInfo, getPlansInfo: async () => ({ plans: [silver, gold], pharmacy_types: [] }) }
  const vm = planPrices({ prescriptionService } as unknown as Services, '61', {})
  await flushPromises()
  expect([vm.plan, vm.pricing.data?.coverage_price?.patient_responsibility]).toEqual([gold, 10])

  getRtpbcInfo.mockRejectedValueOnce(new Error())
  vm.plan = silver
  vm.reload()
  // Read before anything is awaited, so `reload` has to empty the price synchronously; the
  // rejected request brings no data that would replace the 10.
  expect(vm.pricing.data).toBeUndefined()
  await flushPromises()
  expect([getRtpbcInfo.mock.lastCall, vm.pricing.data, !!vm.pricing.error]).toEqual([
    ['61', expect.objectContaining({ plan_id: 'S', get_only_price: true })], undefined, true,
  ])
})
