import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { ClaimsFinancialsCtrl } from './ClaimsFinancialsCtrl'

vi.mock('@/core/guard/mayChange', () => ({ mayChange: () => true }))

const fail = (status: number) => () => Promise.reject(new ApiError(status, { data: {}, config: {} } as never))

test.each([
  ['show while the to-do list is overloaded', { getTodosList: fail(503) }, false],
  ['show before the to-do list has come', { getTodosList: () => new Promise(() => {}) }, false],
  ['show where nothing is left to do', { getTodosList: async () => ({ incomplete_task: [] }) }, false],
  ['show without the insurer\'s name while its record is overloaded', { getMemberPayor: fail(503) }, false],
  ['say so when they fail themselves', { getClaimsAndFinancials: fail(503) }, true],
])('the figures %s', async (_, failing, isTold) => {
  const calls = {
    getClaimsAndFinancials: async () => ({}), getMemberPayor: async () => ({ payor: 'Linden' }), getTodosList: async () => ({ incomplete_task: [] }),
    getProfile: async () => ({ member_payor: { id: 31 } }), getPayor: () => true, trackEvent() {}, clientFeatures: () => new Promise(() => {}), ...failing,
  }
  const vm = effectScope().run(() => ClaimsFinancialsCtrl({
    commonUtils: Orvia.services.commonUtils, claimsFinancialsService: calls, dynamicSettingsService: calls, mixPanelService: calls,
    onboardingService: calls, payorService: calls, profileService: calls,
  } as never, { params: {} }))!
  await flushPromises()
  await vi.waitUntil(() => !vm.isLoading)
  await flushPromises()
  expect([!!vm.failure, !!vm.progress]).toEqual([isTold, !isTold])
})
