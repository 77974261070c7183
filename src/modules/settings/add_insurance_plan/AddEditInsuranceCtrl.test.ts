import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import '@/shared/commonUtils/later'
import { AddEditInsuranceCtrl } from './AddEditInsuranceCtrl'

vi.mock('@/core/openPage', () => ({ leadBack: async () => {}, leaveFor: async () => {} }))

test.each([
  ['was told whether there is a code begins no other sign-in at the insurer', () => Promise.resolve({ id: 104 }), 1],
  ['got no answer may still learn of the code from the profile', () => Promise.reject(new ApiError(-1, {
    status: -1, data: {}, config: { url: '', method: 'POST', params: {} },
  })), 0],
])('whoever %s', async (_, addMemberPayor, kept) => {
  const setScraperFlag = vi.fn()
  const refreshProfileCache = vi.fn(async () => {})
  const getInsurancePayors = vi.fn().mockResolvedValueOnce([]).mockResolvedValue([{ member_payor_id: 104 }])
  const vm = effectScope().run(() => AddEditInsuranceCtrl({
    ...Orvia.services, imageCache: { precache() {} }, mixPanelService: { trackEvent() {} }, profileService: { refreshProfileCache, setScraperFlag },
    commonUtils: { encryptDataInRSA: async () => 'secret', showSuccessToast() {} },
    insurancePayorsService: { askForCode: async () => {}, getInsurancePayors }, payorService: { addMemberPayor, getEmptyPayor: async () => null },
  } as unknown as Services, { params: {} } as never))!
  await flushPromises()
  Object.assign(vm.data, {
    payor: { id: 72, name: 'Corwen Health', scraper_integrated: true }, healthInsurancePlan: { id: 722 },
    insuranceStatus: OV_CONSTANTS.INSURANCE_STATUS[1], username: 'ada', password: 'right',
  })

  await vm.submit()
  expect([refreshProfileCache.mock.calls.length, setScraperFlag.mock.calls.length]).toEqual([1, kept])
})
