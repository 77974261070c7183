/*
 * Checks how medicine and reminder forms are turned into what the platform takes and back, when an
 * unfinished form is kept or restored, and how drug names are loaded and searched. Most cases
 * build a form with `emptyForm` or `formOf`, change a few fields and compare the result of one
 * function. The tests on kept forms go through the browser's store, and those on drug names
 * replace the request on the shared `Orvia.services`. Names loaded for a category stay cached
 * between tests, so a test that counts or delays requests needs a category not loaded before.
 */
import { expect, test, vi } from 'vitest'
import '@/services'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { forgetMember } from '@/core/storage/forgetWithMember'
import { alertOf, newReminder, reminderOf, setTimesPerDay, timesFor } from '../medication_reminders/reminderForm'
import type { ReminderForm } from '../medication_reminders/reminderForm'
import type { MedicationAlert, MemberPharmaceutical } from '../medicineRecords'
import '../prescriptionService'
import { drugNames, withText } from './drugNames'
import { belongsHere, emptyForm, formOf, isHalfFilled, keepForm, readForm, submissionOf } from './prescriptionForm'
import { wizardPages } from './wizardPages'

const { NONE_OPTION } = OV_CONSTANTS
/**
 * `more` is spread last, so each case can override the one daily dose at 08:00.
 */
const reminder = (more: Partial<ReminderForm>): ReminderForm => ({ ...newReminder(), dayTime: ['08:00'], timesPerDay: 1, ...more })

// The interval 9 left over in the first case must not be sent: "Every Day" goes out as interval 1.
// In the second case the form changes on the way, as an interval of one day comes back as "Every
// Day".
test.each<[string, ReminderForm, Partial<MedicationAlert> & { repeat_days?: string[] }, string]>([
  ['every day', reminder({ frequency: 'Every Day', interval: 9 }), { frequency: 3, interval: 1 }, 'Every Day'],
  ['every single day', reminder({ frequency: 'Days Interval', interval: 1 }), { frequency: 3, interval: 1 }, 'Every Day'],
  ['every week', reminder({ frequency: 'Days Interval', interval: 7 }), { frequency: 3, interval: 7 }, 'Days Interval'],
  ['on weekdays', reminder({ frequency: 'Specific Days', repeatDays: ['MO', 'FR'] }), { frequency: 2, interval: 1, repeat_days: ['MO', 'FR'] }, 'Specific Days'],
])('a reminder %s goes out and comes back', (_, form, sent, frequency) => {
  const alert = alertOf(form)!
  expect(alert).toMatchObject({ ...sent, day_time: ['08:00'] })
  // The weekdays are sent as `repeat_days` but read from `week_days`, so the round trip has to
  // rename them.
  const back = reminderOf({ ...alert, week_days: alert.repeat_days }, 'With meals')
  expect(back).toMatchObject({ frequency, repeatDays: form.repeatDays, dayTime: ['08:00'], timesPerDay: 1, instructionsForUse: 'With meals' })
})

test('without a schedule both notices start on, and nothing is sent', () => {
  expect(reminderOf({})).toMatchObject({ isNotifyMedication: true, isNotifyRefill: true })
  expect(alertOf(newReminder())).toBeUndefined()
})

test('a time is offered once, and an own one off the quarter hour stays', () => {
  const form = reminder({ dayTime: ['08:10', '12:00', '20:00'] })
  const offered = timesFor(form, 0)
  expect(offered.map(({ id }) => id)).toEqual(expect.arrayContaining(['08:00', '08:10', '08:15']))
  // A day has 96 quarter hours. The row's own 08:10 makes 97, and the 12:00 and 20:00 of the other
  // rows are taken out, which leaves 95.
  expect([offered.length, offered.some(({ id }) => id === '12:00')]).toEqual([95, false])
  expect(offered[0]).toEqual({ id: '00:00', text: '12:00 am' })
  // Fewer doses a day cut the list from its end, so the first time stays.
  setTimesPerDay(form, 1)
  expect(form.dayTime).toEqual(['08:10'])
})

test('what is sent is what was chosen; the short flow leaves out what it never asked for', () => {
  const form = {
    ...emptyForm({ id: 1 }), dosage: { id: 7 }, doctor: { id: NONE_OPTION, name: 'None' }, pharmacy: { id: 51, name: 'Elm' }, rxId: '123',
    reminder: reminder({ frequency: 'Every Day' }), refill: { date: '2026-12-01', daysSupply: 30, refillsRemaining: 0 },
    pill_image: 'data:image/jpeg;base64,AAAA', isNotAmongProducts: true,
  }
  // The choice "None" goes out as no physician, the picture loses its data URL prefix, and zero
  // refills stay 0 rather than being dropped.
  expect(submissionOf(form, false)).toMatchObject({
    pharmaceutical: 7, pharmaceutical_not_found: true, pharmacy: 51, physician: undefined, prescribed_date: null, pill_image: 'AAAA',
    alert: { timesPerDay: 1 }, prescription_fill: { date: '2026-12-01', days_supply: 30, refills_remaining: 0, prescription_number: '123' },
  })
  // The `id` makes this an edit: the refill is left out, and so is a picture that is a path and
  // not newly chosen data.
  const edited = submissionOf({ ...form, id: 61, pill_image: '/uploads/1.jpg' }, false)
  expect([edited.prescription_fill, edited.pill_image]).toEqual([undefined, undefined])
  // An edit with the short form sends the reminder, too. Otherwise the platform would remove it.
  expect(submissionOf({ ...form, id: 61, nickName: 'Heart' }, true)).toMatchObject({ nick_name: 'Heart', alert: { day_time: ['08:00'] } })
  // `toEqual` fails on any additional defined field, so this also proves that the reminder, refill
  // and picture are left out. `pharmaceutical_not_found` is false although the form says true.
  expect(submissionOf(form, true)).toEqual({
    pharmaceutical: 7, pharmaceutical_not_found: false, pharmacy: 51, physician: undefined, prescribed_date: null, rx_id: '123',
  })
})

test('an edit counts only on the way from its medicine', () => {
  const form = formOf({ id: 61, pharmaceutical: { id: 7, name: 'Lisinopril' }, medication_type: { id: 1 } } as MemberPharmaceutical)
  // The id in the address is text, while a record may hold a number, so both have to match.
  for (const id of [61, '61' as never]) {
    expect(belongsHere({ ...form, id }, { back: 'medication_details', params: { memberPharmaceuticalId: '61' } })).toBe(true)
  }
  expect(belongsHere(form, { back: 'medications_pharmacies' })).toBe(false)
  expect(belongsHere(emptyForm({ id: 1 }), {})).toBe(true)
})

test('whoever leaves is asked when they would lose something: a medicine they have chosen, or a change to their own', () => {
  const added = { ...emptyForm({ id: 1 }), medicine: { id: 'Lisinopril', display_text: 'Lisinopril' } }
  const edited = formOf({
    id: 61, pharmaceutical: { id: 7, name: 'Lisinopril' }, medication_type: { id: 1 }, prescribed_date: '2026-12-01',
    alert: { frequency: 3, interval: 1, day_time: ['08:00'] },
  } as MemberPharmaceutical)
  // The results follow the order of the forms. A chosen medicine alone doesn't count on the search
  // page, but with a prescription number it does. For the saved medicine, an unchanged form is not
  // half filled, while a new number or a removed schedule is.
  expect([
    emptyForm({ id: 1 }), { ...added, page: 'ADD_MEDICATION' }, { ...added, page: 'ADD_MEDICATION_SUCCESS' },
    { ...added, page: 'FIND_MEDICATION' }, { ...added, page: 'FIND_MEDICATION', rxId: '7' },
    edited, { ...edited, page: 'ADD_PHOTOS', rxId: '7' }, { ...edited, reminder: newReminder() },
  ].map((form) => isHalfFilled(form as typeof added))).toEqual([false, true, false, false, true, false, true, true])
})

test('a photograph that the store cannot hold does not keep the form from it', () => {
  const form = { ...emptyForm({ id: 1 }), medicine: { id: 'Lisinopril', display_text: 'Lisinopril' }, pill_image: 'x'.repeat(6_000_000) }
  // Only the first write throws; later ones reach the real store. The form must therefore come
  // back with its medicine but without the picture.
  const write = vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => { throw new DOMException('', 'QuotaExceededError') })
  keepForm(form)
  write.mockRestore()
  expect([readForm()?.medicine?.id, readForm()?.pill_image]).toEqual(['Lisinopril', undefined])
})

test('the day of a prescription is that day wherever the member is', () => {
  // Midnight UTC is still the evening of March 1 in zones west of it, so converting to local time
  // would show the wrong day.
  const medicine = { id: 61, pharmaceutical: { id: 7, name: 'Lisinopril' }, prescribed_date: '2026-03-02T00:00:00Z' } as MemberPharmaceutical
  expect(formOf(medicine).prescribedDate).toBe('2026-03-02')
})

test('a medicine can be changed though the platform names neither its kind nor its prescriber', () => {
  // The form also passes through the store here, so a missing kind must not make it unreadable.
  // The physician's id 3 is still sent though there is no name to show.
  keepForm(formOf({ id: 61, pharmaceutical: { id: 7, name: 'Lisinopril' }, medication_type: null, physician: { id: 3, user: null } } as MemberPharmaceutical))
  const form = readForm()!
  expect([form.id, submissionOf(form, false).physician]).toEqual([61, 3])
})

test('the names of a category are asked for once, except those for a condition', async () => {
  const page = (...names: string[]) => names.map((id) => ({ id, display_text: id }))
  // Without a condition the names span three pages, as `next` is true for pages 1 and 2 only.
  const ask = vi.spyOn(Orvia.services.prescriptionService, 'getPrescriptionChoices')
    .mockImplementation(async ({ condition, page: number }) =>
      condition ? { results: page('Lisinopril') } : { results: page(`Drug ${number}`), next: number < 3 })
  expect(await drugNames(1, 'asthma')).toHaveLength(1)
  const [names] = await Promise.all([drugNames(1), drugNames(1)])
  await drugNames(1)
  // One request for the condition and three for the pages make 4. The two simultaneous calls share
  // theirs, and the last call is answered from the cache.
  expect([names.map(({ id }) => id), ask.mock.calls.length]).toEqual([['Drug 1', 'Drug 2', 'Drug 3'], 4])
  // "dr" is too short to search for, so it finds nothing, although each name contains it.
  expect([withText(names, 'dr'), withText(names, 'drug 2')].map(({ length }) => length)).toEqual([0, 1])
})

test('a name that hundreds of others contain comes first', () => {
  // "Zinc" stands last of 301 matches. If the list were cut to 200 before sorting, it would be
  // lost.
  const names = [...Array.from({ length: 300 }, (_, at) => `Bacitracin-Zinc ${at}`), 'Zinc'].map((id) => ({ id, display_text: id }))
  expect(withText(names, 'zinc')).toMatchObject({ 0: { id: 'Zinc' }, length: 200 })
})

test('names that were on their way when the member changed are asked for anew', async () => {
  // The first request never settles, like one whose session has ended. Category 2 is used because
  // an earlier test has already cached category 1.
  vi.spyOn(Orvia.services.prescriptionService, 'getPrescriptionChoices')
    .mockReturnValueOnce(new Promise(() => {})).mockResolvedValue({ results: [{ id: 'Lisinopril', display_text: 'Lisinopril' }] })
  void drugNames(2)
  // This drops the pending request. Otherwise the next call would share it and wait forever.
  forgetMember('switch')
  expect(await drugNames(2)).toHaveLength(1)
})

const ALL = ['FIND_MEDICATION', 'ADD_MEDICATION', 'ADD_REMINDER', 'ADD_PHOTOS', 'ADD_MEDICATION_SUCCESS']
// The short flow has no reminder or photo page, and its edit starts directly at the medicine. The
// full flow keeps the search page even when editing.
test.each([
  [false, false, ALL], [false, true, ALL],
  [true, false, [ALL[0], ALL[1], ALL[4]]], [true, true, [ALL[1], ALL[4]]],
])('short flow %s, editing %s: %j', (isShort, isEditing, names) => {
  expect(wizardPages({ isShort, isEditing, hasReminder: false }).map(({ name }) => name)).toEqual(names)
})
