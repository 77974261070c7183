import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import '@/shared/commonUtils/later'
import { PricingCompareCtrl } from './PricingCompareCtrl'

test('the number to call is there for whoever was here before their profile', async () => {
  vi.spyOn(Orvia.services.profileService, 'getProfile').mockResolvedValue({ pco_number: '8005550123' } as never)
  const vm = PricingCompareCtrl(Orvia.services)
  await flushPromises()
  expect(vm.pcoNumber).toBe('8005550123')
})
