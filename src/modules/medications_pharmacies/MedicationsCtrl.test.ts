import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { runController } from '@/core/screens'
import '@/services'
import '@/shared/commonUtils/later'
import './medicPharmaciesService'
import './prescriptionService'
import { MedicationsCtrl } from './MedicationsCtrl'

const { medicPharmaciesService, prescriptionService, userInteractionService } = Orvia.services

test('nobody confirms that they take no medicine over one that was added elsewhere', async () => {
  vi.spyOn(userInteractionService, 'openExplainerModal').mockResolvedValue(undefined as never)
  vi.spyOn(prescriptionService, 'getPrescriptionFilterChoices').mockResolvedValue({} as never)
  const confirm = vi.spyOn(medicPharmaciesService, 'markHasNoPrescriptions').mockResolvedValue(undefined)
  const cabinet = (...ids: number[]) => ({ prescriptions: ids.map((id) => ({ id })), historical_prescriptions: [] }) as never
  vi.spyOn(medicPharmaciesService, 'search').mockResolvedValue(cabinet(1)).mockResolvedValueOnce(cabinet())
  const { scope, vm } = runController(MedicationsCtrl, { params: {} })
  await flushPromises()
  ;(vm as MedicationsCtrl).confirmNoMedications()
  await flushPromises()
  expect([confirm.mock.calls.length, (vm as MedicationsCtrl).cabinet.data?.prescriptions.length]).toEqual([0, 1])
  scope.stop()
})
