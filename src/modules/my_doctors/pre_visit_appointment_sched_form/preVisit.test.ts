/*
 * Checks the pre-visit form from its first answers to the request that saves it. Some tests call
 * `prefill`, `answersInWords` or the mounted fields directly. Others run the whole controller in
 * an effect scope, wait for its choices to load, submit, and inspect what `completeRegistration`
 * received. The card tests drive `preVisitCards` alone, with stubbed requests that are late, fail
 * or never answer. The services and their spies are shared by the tests, so a test that reads
 * recorded calls has to mind earlier ones.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import { registerStates } from '@/core/router'
import { isSendingAnything } from '@/core/sending/sending'
import '@/services'
import { translate } from '@/core/texts/texts'
import '@/modules/settings/id_cards/IdCardsService'
import { behaviours } from '@/shared/behaviours'
import FloatingSelect from '@/shared/form_fields/floating_select.vue'
import '../appointments/appointmentsService'
import { preVisitCards } from './preVisitCards'
import { answersInWords, preVisitChoices } from './preVisitChoices'
import type { PreVisitRegistration } from './preVisitRecords'
import { prefill, PreVisitScheduleAppointModalCtrl } from './PreVisitScheduleAppointModalCtrl'
import RegistrationFields from './registration_fields.vue'

/**
 * The values differ from the defaults `ENG` and `SE`, so a test can tell a kept answer from a
 * default.
 */
const known = { language: 'SPA', is_student: true, relation_to_guarantor: 'SP' }

// Each row holds a title, the opening, the answers on file and the expected form. `toEqual`
// ignores properties that are `undefined`, so fields that `prefill` clears need not be listed.
test.each([
  ['the member\'s own visit', { isForSelf: true, isUpdate: false }, known, known],
  ['a first visit', { isForSelf: true, isUpdate: false }, {}, { language: 'ENG', relation_to_guarantor: 'SE' }],
  ['somebody else\'s visit', { isForSelf: false, isUpdate: false }, known, { language: 'ENG' }],
  ['their own guarantor, with a name on file', { isForSelf: true, isUpdate: true }, { relation_to_guarantor: 'SE', guarantor_last_name: 'Fenwick' }, { language: 'ENG', relation_to_guarantor: 'SE' }],
  ['a form that is changed', { isForSelf: false, isUpdate: true }, known, known],
  ['codes that are numbers, and what was never answered', { isForSelf: true, isUpdate: true }, { ...known, marital_status: 1, student: null }, { ...known, marital_status: '1' }],
])('the form begins with what is known: %s', (_, opening, registration, answers) => {
  // With `mayBeStudent` false, `is_student` would become `false` in all rows.
  expect(prefill(registration as PreVisitRegistration, { ...opening, mayBeStudent: true })).toEqual(answers)
})

test('a list that the client doesn\'t keep is not asked for', () => {
  const vm = { answers: {} } as PreVisitScheduleAppointModalCtrl
  const form = mount(RegistrationFields, {
    props: { vm, choices: preVisitChoices({ mapping: { language: { ENG: 'ENGLISH' }, country_of_origin: {} } }) },
    global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  expect(form.text()).toContain('Language')
  // The country's list is empty and the other two are missing from the mapping. Neither case may
  // give a field.
  expect(form.text()).not.toMatch(/Country|status|relation/)
})

test('whoever becomes their own guarantor sends nobody else\'s name', async () => {
  const { appointmentsService, dynamicSettingsService } = Orvia.services
  // Without the appointment feature the form takes no cards, so `submit` saves at once, with no
  // review step, and sends no `documents`.
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({})
  vi.spyOn(appointmentsService, 'getMenuOptions').mockResolvedValue({ mapping: { relation_to_guarantor: { SE: 'SELF', SP: 'SPOUSE' } } })
  vi.spyOn(appointmentsService, 'getRegistrationData').mockResolvedValue({
    registration_data: { relation_to_guarantor: 'SP', guarantor_first_name: 'Ben', guarantor_last_name: 'Fenwick' },
  })
  const complete = vi.spyOn(appointmentsService, 'completeRegistration').mockResolvedValue({})
  // The controller reads the current effect scope and sets up watchers, so it has to run inside
  // one.
  const vm = effectScope().run(() => PreVisitScheduleAppointModalCtrl(Orvia.services, {
    opening: { appointment: { id: 7, slot: '2027-01-05T14:00:00' }, isUpdate: true, mixPanelParentEvent: '' },
    modalInstance: { close() {}, dismiss() {}, result: Promise.resolve() },
  }))!
  // `choices.data` is there only once all three requests have answered.
  await flushPromises()
  const form = mount(RegistrationFields, {
    props: { vm, choices: vm.choices.data! }, global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  const relation = form.findComponent(FloatingSelect)
  // `prefill` has already run with `SP` and kept Ben's name, so it is this change that has to
  // clear it. The first event carries the new value, the second reports that a choice was made.
  relation.vm.$emit('update:modelValue', 'SE')
  relation.vm.$emit('change', 'SE')
  await vm.submit()
  // The round trip through JSON drops `undefined` properties, as sending would. `ENG` and the
  // `false` were not on file but come from `prefill`.
  expect(JSON.parse(JSON.stringify(complete.mock.calls[0]![0]))).toEqual({ appointment_id: 7, language: 'ENG', is_student: false, relation_to_guarantor: 'SE' })
})

test('answers are shown in words, the guarantor only when it is somebody else', () => {
  const choices = preVisitChoices({ mapping: {
    language: { ENG: 'ENGLISH', FRE: 'FRENCH', SPA: 'SPANISH' }, relation_to_guarantor: { SE: 'SELF', SP: 'SPOUSE' }, marital_status: { 1: 'MARRIED' },
  } })
  const guarantor = { guarantor_first_name: 'Ben', guarantor_last_name: 'Fenwick' }
  // The marital status is a number here while the mapping's key is a string, so the lookup has to
  // cope with both.
  const labels = (relation_to_guarantor: string) =>
    answersInWords({ interpreter: 'N', marital_status: 1 as never, relation_to_guarantor, ...guarantor }, choices).map(({ label }) => label)
  expect(labels('SE')).not.toContain('Guarantor\'s name')
  expect(labels('SP')).toEqual(expect.arrayContaining(['Guarantor\'s name', 'Marital status']))
})

test('a chosen card is sent with the form, even before its own record has come', () => {
  const { IdCardsService } = Orvia.services
  vi.spyOn(IdCardsService, 'getCardTypes').mockResolvedValue([])
  // This promise never settles, so the document below can come only from what `choose` was given.
  vi.spyOn(IdCardsService, 'getForForm').mockReturnValue(new Promise(() => {}))
  const cards = preVisitCards(Orvia.services, () => {})
  cards.choose({ id: 4, front_image: 'front.png' })
  expect(cards.documents).toMatchObject([{ document_type: 'insurance_card', member_card_id: 4 }])
})

test('a card whose record comes late neither keeps the form open nor leads back to it', async () => {
  const { IdCardsService } = Orvia.services
  vi.spyOn(IdCardsService, 'getCardTypes').mockResolvedValue([])
  // Kept outside the promise so that the test decides when the record arrives, namely after the
  // member has left the entry.
  let answer!: (card: object) => void
  vi.spyOn(IdCardsService, 'getForForm').mockReturnValue(new Promise((done) => { answer = done }))
  const cards = preVisitCards(Orvia.services, () => {})
  cards.openEntry('insurance_card', 4)
  await flushPromises()
  // The entry is open while its record is still being read, and that reading doesn't count as
  // sending.
  expect([cards.screen, isSendingAnything()]).toEqual(['entry', false])
  cards.leave()
  answer({ id: 4, front_image: 'front.png', card_type: null })
  await flushPromises()
  // The late record must not reopen the entry, and its `null` type must not end up among the
  // types.
  expect([cards.screen, cards.types]).toEqual([undefined, []])
})

test('what is filled in of a new card is asked about before "Back" loses it', async () => {
  const { commonUtils, IdCardsService } = Orvia.services
  vi.spyOn(IdCardsService, 'getCardTypes').mockResolvedValue([])
  // The rejection plays a member who chooses to stay. It is created inside the function so that no
  // promise rejects unhandled before the dialog is asked for.
  const ask = vi.spyOn(commonUtils, 'openNavigationModal').mockImplementation(() => ({ result: Promise.reject(new Error()) }) as never)
  const cards = preVisitCards(Orvia.services, () => {})
  cards.openEntry('insurance_card')
  // Nothing has been filled in yet, so this closes the entry at once and asks nothing. That is why
  // it needs no `await`.
  cards.leave()
  expect([cards.screen, ask.mock.calls.length]).toEqual([undefined, 0])
  cards.openEntry('insurance_card')
  cards.entry.data.cardName = 'Dental'
  // Now there is a name to lose: the dialog is asked for once, and its rejection keeps the entry
  // open.
  await cards.leave()
  expect([cards.screen, ask.mock.calls.length]).toEqual(['entry', 1])
})

test('a changed card stays in the form, though the answer names no photo and the card can\'t be read again', async () => {
  const { IdCardsService } = Orvia.services
  vi.spyOn(IdCardsService, 'getCardTypes').mockResolvedValue([])
  // The value given once is used up first, so opening the entry reads the card and later reads
  // fail.
  vi.spyOn(IdCardsService, 'getForForm').mockRejectedValue({ status: 500 })
    .mockResolvedValueOnce({ id: 4, card_type: 'dental', front_image: 'front.png' })
  vi.spyOn(IdCardsService, 'updateCard').mockResolvedValue({ id: 4 })
  const cards = preVisitCards(Orvia.services, () => {})
  cards.openEntry('insurance_card', 4)
  await flushPromises()
  await cards.save()
  // The answer to the update holds just the id, so the photo has to be kept from the first read.
  expect(cards.documents).toMatchObject([{ member_card_id: 4, front_image: 'front.png' }])
})

test('whoever books for a member sees no cards without the right to them, and those on file stay', async () => {
  const { appointmentsService, dynamicSettingsService } = Orvia.services
  // The client does want cards, so their absence below is due to the missing right alone.
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({ appointments: { enable_insurance_upload_on_pre_visit_form: true } })
  vi.spyOn(appointmentsService, 'getMenuOptions').mockResolvedValue({})
  vi.spyOn(appointmentsService, 'getRegistrationData').mockResolvedValue({
    registration_data: { documents: [{ document_type: 'id_card', member_card_id: 3, front_image: 'front.png' }] },
  })
  // Ties the page to the section `digitalWallet`, which the permissions on the next line don't
  // grant, so `pageOpens` refuses it.
  registerStates([{ name: 'id_cards', url: '/id-cards/', kinfoldSection: 'digitalWallet' }])
  Orvia.rootScope.kinfoldSectionPermissions = { scheduling: { read: true, all: true } } as never
  // The reset forgets calls recorded by an earlier test, as the last line reads the first call.
  const complete = vi.spyOn(appointmentsService, 'completeRegistration').mockReset().mockResolvedValue({})
  const vm = effectScope().run(() => PreVisitScheduleAppointModalCtrl(Orvia.services, {
    opening: { appointment: { id: 7, slot: '2027-01-05T14:00:00' }, isUpdate: true, mixPanelParentEvent: '' },
    modalInstance: { close() {}, dismiss() {}, result: Promise.resolve() },
  }))!
  await flushPromises()
  expect(vm.cards).toBeUndefined()
  await vm.submit()
  // The document on file is sent back although no cards were shown. Its photo is left out, because
  // `save` passes on just the type and the card's id.
  expect(complete.mock.calls[0]![0].documents).toEqual([{ document_type: 'id_card', member_card_id: 3 }])
})
