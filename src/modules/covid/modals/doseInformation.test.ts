/*
 * Runs the dose dialog's controller against the registered services with single calls stubbed, and
 * checks what a save sends and how a refusal or a lost answer is treated. The tests build the
 * controller inside an `effectScope`, which owns its watchers as a component would, then change
 * fields on the returned object and await `save`. `sendNew` prepares the failing first try that
 * two of the tests build on. The services are shared by the tests, so mocks whose calls are
 * counted are reset first.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import moment from '@/core/texts/moment'
import '@/services'
import '@/modules/my_health/clinicalSummaryService'
import '@/modules/my_health/connected_health/dodirUPIService'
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
  // The card without a photo has nothing to remove, so that row saves the dose unchanged and
  // expects its card to stay.
  if (front_image) vm.removePicture()
  await vm.save()
  await flushPromises()
  // `flat` joins the arguments of the calls: `[5]` stands for one call with just the card's id,
  // `[]` for no call.
  expect(remove.mock.calls.flat()).toEqual(gone)
})

test.each([
  ['is taken back when another vaccine needs no second one', undefined, false], ['stays in the record of a later dose', '2026-01-01', true],
])('the reminder of the next dose %s', async (_, minDate, reminder_needed_for_next_dose) => {
  const update = vi.spyOn(Orvia.services.clinicalSummaryService, 'updateImmunizationDate').mockReset().mockResolvedValue({})
  const vm = effectScope().run(() => DoseInformationModalCtrl(Orvia.services, {
    minDate, immunizationChoices: [{ id: 1, doses: [{}, {}] }, { id: 2, doses: [{}] }] as never, modalInstance: { dismiss: vi.fn() } as never,
    doseInfo: { id: 7, date: '2027-01-05T09:00:00', immunization: { immunization_id: 1 }, lot_number: 'A', reminder_needed_for_next_dose: true },
  }))!
  // Vaccine 1 has two doses and vaccine 2 has one, so this change leaves no second dose to remind
  // of. Without `minDate` the reminder must go out as false; with it, the true of the record is
  // kept.
  vm.vaccine = 2
  // Vue runs watchers after the change, not during it. Whatever follows from the new vaccine has
  // to settle before `save` reads the fields.
  await flushPromises()
  await vm.save()
  expect(update).toHaveBeenCalledWith('7', expect.objectContaining({ reminder_needed_for_next_dose }))
})

// Only vaccine 1 is offered. A dose of vaccine 9 adds its own choice, which gives [1, 9], while
// the text '1' counts as the same id as the number 1 and adds nothing.
test.each<[unknown, unknown[]]>([[9, [1, 9]], ['1', [1]]])('a dose of vaccine %o can keep it, offered or not', (immunization_id, ids) => {
  const vm = effectScope().run(() => DoseInformationModalCtrl(Orvia.services, {
    immunizationChoices: [{ id: 1 }], modalInstance: { dismiss: vi.fn() } as never,
    doseInfo: { id: 7, date: '2027-01-05T09:00:00', immunization: { immunization_id } as never, lot_number: 'A', reminder_needed_for_next_dose: false },
  }))!
  expect(vm.choices.map(({ id }) => id)).toEqual(ids)
})

/** Fills in and sends a second dose. The platform answers with `status`. */
async function sendNew(status: number, data: object = {}) {
  const { clinicalSummaryService, dodirUPIService } = Orvia.services
  const add = vi.spyOn(clinicalSummaryService, 'addImmunization').mockReset()
    .mockRejectedValue(new ApiError(status, { status, data, config: { url: '', method: 'POST', params: {} } }))
  // The platform knows of no dose yet, so a look for the one just sent finds nothing. A test can
  // replace this answer before it saves again.
  const known = vi.spyOn(dodirUPIService, 'getImmunizationDoses').mockResolvedValue([])
  const dismiss = vi.fn()
  const vm = effectScope().run(() => DoseInformationModalCtrl(Orvia.services, { categories: 2, modalInstance: { dismiss } as never }))!
  Object.assign(vm, { date: moment('2027-01-05'), lot: 'A', vaccine: 21 })
  // Set before `save` to record the errors that it puts on fields. The spy still calls the real
  // `setError`.
  const refuse = vi.spyOn(vm.form, 'setError')
  await vm.save()
  return { vm, add, known, dismiss, refuse }
}

test('a dose whose answer got lost isn\'t entered twice, and takes what was corrected since', async () => {
  // A 504 leaves open whether the dose was saved, so the dialog has to stay.
  const { vm, add, known, dismiss } = await sendNew(504)
  expect(dismiss).not.toHaveBeenCalled()
  // Now the platform lists the dose with the date and lot number of the first try. The second save
  // must recognise it and change dose 9 instead of adding another.
  known.mockResolvedValue([{ id: 9, date: '2027-01-05T00:00:00', lot_number: 'A', reminder_needed_for_next_dose: false }])
  const update = vi.spyOn(Orvia.services.clinicalSummaryService, 'updateImmunizationDate').mockReset().mockResolvedValue({})
  vm.lot = 'B'
  await vm.save()
  expect([add, dismiss].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
  expect(update).toHaveBeenCalledWith('9', expect.objectContaining({ lot_number: 'B' }))
})

test('only a refusal that names nothing else is about the date', async () => {
  // Calls with an empty text don't count, as they show no error.
  const dateOf = ({ refuse }: Awaited<ReturnType<typeof sendNew>>) => refuse.mock.calls.some(([field, text]) => field === 'date' && !!text)
  expect(dateOf(await sendNew(400, { data: { error: ['It exists.'] } }))).toBe(true)
  const refused = await sendNew(400, { data: { front_image: ['The photo is too large.'] } })
  expect([dateOf(refused), refused.vm.saving.failure]).toEqual([false, 'The photo is too large.'])
})

test('a location that a lost try may have saved can be taken away again', async () => {
  const { clinicalSummaryService, dodirUPIService } = Orvia.services
  const doseInfo = { id: 7, date: '2027-01-05T09:00:00', immunization: { immunization_id: 1 }, lot_number: 'A', reminder_needed_for_next_dose: false }
  vi.spyOn(dodirUPIService, 'getImmunizationDoses').mockResolvedValue([doseInfo])
  const update = vi.spyOn(clinicalSummaryService, 'updateImmunizationDate').mockReset()
    .mockRejectedValue(new ApiError(500, { status: 500, data: {}, config: { url: '', method: 'PUT', params: {} } }))
  const vm = effectScope().run(() => DoseInformationModalCtrl(Orvia.services, { categories: 2, doseInfo, modalInstance: { dismiss: vi.fn() } as never }))!
  // The first try has no location to send. The second may have saved 'Pharmacy' although it
  // failed, so the third must send an explicit empty text; leaving the field out would keep the
  // saved one.
  for (const location of ['', 'Pharmacy', '']) {
    vm.location = location
    await vm.save()
  }
  expect(update.mock.calls.map(([, { physician_location }]) => physician_location)).toEqual([undefined, 'Pharmacy', ''])
})
