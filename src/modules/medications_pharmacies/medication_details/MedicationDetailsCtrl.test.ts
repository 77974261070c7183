import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { MedicationDetailsCtrl } from './MedicationDetailsCtrl'

vi.mock('@/core/guard/mayChange', () => ({ mayChange: () => true }))

test.each([[{}, ['add_medicine']], [{ tab: 'overview' }, []], [{ section: 'uses' }, []]])('the short form stands in place of the details unless they are asked for: %o', async (asked, opened) => {
  const go = vi.spyOn(router.stateService, 'go').mockReset().mockReturnValue(undefined as never)
  effectScope().run(() => MedicationDetailsCtrl({
    ...Orvia.services, $featureFlags: { fetchedFeatureFlags: { newMedicineFlow: true } }, clientConfigService: { isEnabled: () => false },
    prescriptionService: { getPrescriptionOverview: async () => ({ id: 61, pharmaceutical: { id: 7, name: 'Lisinopril' } }), goodRXPriceCompare: async () => ({}) },
  } as unknown as Services, { params: { memberPharmaceuticalId: '61', ...asked } } as never))
  await flushPromises()
  expect(go.mock.calls.map(([page]) => page)).toEqual(opened)
})
