import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import moment from '@/core/texts/moment'
import '@/shared/commonUtils/later'
import '../medicPharmaciesService'
import { DoseStatus } from '../medicineRecords'
import { MedicineReminderCtrl } from './MedicineReminderCtrl'

vi.mock('@/core/guard/mayChange', () => ({ mayChange: () => true }))

test('a dose that was taken shows as taken, though its day was opened again before the answer', async () => {
  const { medicPharmaciesService } = Orvia.services
  const kept = { event_id: 62, event_datetime: '2026-12-24T19:00:00', status: DoseStatus.NotYetTaken, allowed_status: [DoseStatus.Taken] }
  vi.spyOn(medicPharmaciesService, 'getMedicineRemindersList').mockImplementation(async () =>
    ({ events: { '2026-12-24': { '19:00:00': [{ ...kept }] } }, is_reminder_setup: true }) as never)
  let answer!: () => void
  const send = vi.spyOn(medicPharmaciesService, 'updateMedicineReminderStatus').mockReturnValue(new Promise((resolve) => {
    answer = () => {
      kept.status = DoseStatus.Taken
      resolve({ status: DoseStatus.Taken, allowed_status: [] })
    }
  }))
  const vm = effectScope().run(() => MedicineReminderCtrl(Orvia.services))!
  const dose = () => vm.reminders.data!.groups[0]!.value[0]!
  await flushPromises()

  void vm.changeStatusCallBack(dose(), DoseStatus.Taken, DoseStatus.NotYetTaken)
  vm.onDateChange(moment('2026-12-24'))
  await flushPromises()
  expect([vm.isChanging(dose()), dose().status]).toEqual([true, DoseStatus.NotYetTaken])
  // A second change would overtake the first.
  void vm.changeStatusCallBack(dose(), DoseStatus.Skip, DoseStatus.NotYetTaken)
  answer()
  await flushPromises()
  expect([vm.isChanging(dose()), dose().status, send.mock.calls.length]).toEqual([false, DoseStatus.Taken, 1])
})

test.each([
  ['shows as taken when the platform has it so', DoseStatus.Taken],
  ['is as it was when the platform knows nothing of it', DoseStatus.NotYetTaken],
])('a dose whose answer got lost %s', async (_, status) => {
  const { medicPharmaciesService, throttle } = Orvia.services
  const kept = { event_id: 62, event_datetime: '2026-12-24T19:00:00', status: DoseStatus.NotYetTaken, allowed_status: [DoseStatus.Taken] }
  vi.spyOn(throttle, 'countFailedStatus').mockImplementation(() => {})
  vi.spyOn(medicPharmaciesService, 'getMedicineRemindersList').mockImplementation(async () =>
    ({ events: { '2026-12-24': { '19:00:00': [{ ...kept }] } }, is_reminder_setup: true }) as never)
  vi.spyOn(medicPharmaciesService, 'updateMedicineReminderStatus').mockImplementation(async () => {
    kept.status = status
    throw new ApiError(-1, { status: -1, data: {}, config: { url: '', method: 'PUT', params: {} } })
  })
  const vm = effectScope().run(() => MedicineReminderCtrl(Orvia.services))!
  await flushPromises()
  const dose = vm.reminders.data!.groups[0]!.value[0]!
  dose.status = DoseStatus.Taken
  await vm.changeStatusCallBack(dose, DoseStatus.Taken, DoseStatus.NotYetTaken)
  expect(dose.status).toBe(status)
})
