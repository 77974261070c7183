import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/services'
import '@/modules/my_health/clinicalSummaryService'
import '@/modules/settings/id_cards/IdCardsService'
import { DoseInformationModalCtrl } from './DoseInformationModalCtrl'

test.each([
  ['whose photo is deleted goes', 'front.png', [5]], ['that has no photo of its front stays', null, []],
])('a vaccine card %s', async (_, front_image, gone) => {
  const { clinicalSummaryService, IdCardsService } = Orvia.services
  vi.spyOn(clinicalSummaryService, 'updateImmunizationDate').mockResolvedValue({})
  const remove = vi.spyOn(IdCardsService, 'removeCard').mockReset().mockResolvedValue({} as never)
  const doseInfo = {
    id: 7, date: '2027-01-05T09:00:00', immunization: { immunization_id: 1 }, lot_number: 'A', reminder_needed_for_next_dose: false,
    card: { id: 5, front_image },
  }
  const vm = effectScope().run(() => DoseInformationModalCtrl(Orvia.services, { doseInfo, modalInstance: { dismiss: vi.fn() } as never }))!
  if (front_image) vm.removePicture()
  await vm.save()
  await flushPromises()
  expect(remove.mock.calls.flat()).toEqual(gone)
})
