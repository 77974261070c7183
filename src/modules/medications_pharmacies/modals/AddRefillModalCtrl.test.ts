import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import '@/shared/commonUtils/later'
import '../medicationActionService'
import '../medicPharmaciesService'
import '../prescriptionService'
import { AddRefillModalCtrl } from './AddRefillModalCtrl'

test.each([
  ['counts as reported when it is the latest', { prescription_fill: { date: '2026-12-20' }, historical_prescription_fills: [{ date: '2026-11-20' }] }, 1],
  ['counts as reported when others are later, and its day comes with a time',
    { prescription_fill: null, historical_prescription_fills: [{ date: '2026-12-20T00:00:00Z' }] }, 1],
  ['has failed when the platform knows nothing of it', { prescription_fill: { date: '2026-11-20' }, historical_prescription_fills: null }, 0],
  ['has failed when only another one is of that day', { prescription_fill: { date: '2026-12-20' } }, 0, { prescription_fill: { date: '2026-12-20' } }],
])('a refill whose answer got lost %s', async (_, medicine, closings, before: object = {}) => {
  const { medicPharmaciesService, modalService, prescriptionService, profileService, throttle } = Orvia.services
  vi.spyOn(throttle, 'countFailedStatus').mockImplementation(() => {})
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({} as never)
  vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.resolve() } as never)
  vi.spyOn(medicPharmaciesService, 'createPrescriptionFill')
    .mockRejectedValue(new ApiError(504, { status: 504, data: {}, config: { url: '', method: 'POST', params: {} } }))
  vi.spyOn(prescriptionService, 'getPrescriptionOverview').mockResolvedValueOnce(before as never).mockResolvedValue(medicine as never)
  const close = vi.fn()
  const vm = effectScope().run(() => AddRefillModalCtrl(Orvia.services, {
    memberPharmaceuticalId: 61, modalInstance: { close, dismiss: () => {}, result: Promise.resolve('REFILL_REPORTED') },
  }))!
  Object.assign(vm, { date: '2026-12-20', daysSupply: 30 })
  await vm.submit()
  await flushPromises()
  expect(close).toHaveBeenCalledTimes(closings)
})
