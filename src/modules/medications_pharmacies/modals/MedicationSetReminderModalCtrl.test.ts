/*
 * Checks what happens when saving a reminder ends in a 504, so that nobody knows whether it was
 * saved. The controller is the real one, while the calls that save and look up the reminder are
 * mocked.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import '@/shared/commonUtils/later'
import '../medicPharmaciesService'
import type { MedicationAlert } from '../medicineRecords'
import '../prescriptionService'
import { MedicationSetReminderModalCtrl } from './MedicationSetReminderModalCtrl'

/**
 * Days and times are unsorted here, so the first case below passes only if order doesn't count.
 */
const alertData: MedicationAlert = { frequency: 2, week_days: ['FR', 'MO'], day_time: ['20:00', '08:00'], medication_alert: true, refill_alert: true }
const { medicPharmaciesService, prescriptionService, throttle } = Orvia.services
vi.spyOn(throttle, 'countFailedStatus').mockImplementation(() => {})
const lost = new ApiError(504, { status: 504, data: {}, config: { url: '', method: 'POST', params: {} } })
/**
 * The scope lets the controller create its reactive effects without a component around it.
 */
const open = (close = () => {}) => effectScope().run(() => MedicationSetReminderModalCtrl(Orvia.services, {
  alertData, editMode: true, memberPharmaceuticalId: 62, pharmaceuticalName: 'Metformin',
  modalInstance: { close, dismiss: () => {}, result: Promise.resolve() },
}))!

test.each([
  ['counts as saved when the platform has it, in whatever order', ['MO', 'FR'], ['08:00', '20:00'], 1],
  ['has failed when the platform still has the old one', ['MO'], ['08:00', '20:00'], 0],
] as const)('a reminder whose answer got lost %s', async (_, days, times, closings) => {
  vi.spyOn(medicPharmaciesService, 'addEditMedicineReminder').mockRejectedValue(lost)
  // The first look comes before saving and finds the old reminder. Later looks answer the check
  // after the lost save: 'MO' alone differs from the wanted 'FR' and 'MO', so that dialog stays
  // open.
  vi.spyOn(prescriptionService, 'getPrescriptionOverview')
    .mockResolvedValueOnce({ alert: alertData } as never)
    .mockResolvedValue({ alert: { ...alertData, week_days: [...days], day_time: [...times], interval: 1 }, instructions_for_use: null } as never)
  const close = vi.fn()
  await open(close).submit()
  expect(close).toHaveBeenCalledTimes(closings)
})

test('instructions that a lost try has saved can be set back', async () => {
  // Stands for what the platform holds. The mocked save stores the text first and then throws if
  // there is any, so 'With milk' is kept although the call fails.
  let instructions_for_use = ''
  const save = vi.spyOn(medicPharmaciesService, 'addEditMedicineReminder').mockReset().mockImplementation(async (_, alert) => {
    ({ instructions_for_use } = alert)
    if (instructions_for_use) throw lost
  })
  const look = vi.spyOn(prescriptionService, 'getPrescriptionOverview').mockReset()
    .mockImplementation(async () => ({ alert: alertData, instructions_for_use }) as never)
  const vm = open()
  vm.reminder.instructionsForUse = 'With milk'
  // The check whether the reminder was saved fails, too.
  look.mockResolvedValueOnce({ alert: alertData } as never).mockRejectedValueOnce(lost)
  await vm.submit()
  vm.reminder.instructionsForUse = ''
  await vm.submit()
  // The second try wants just what the dialog opened with, while the platform now holds 'With
  // milk'. It must still be sent, and must win over the stored text.
  expect([save.mock.calls.length, instructions_for_use]).toEqual([2, ''])
})
