import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { isSendingAnything } from '@/core/sending/sending'
import '@/services'
import { translate } from '@/core/texts/texts'
import '@/modules/settings/id_cards/IdCardsService'
import { behaviours } from '@/shared/behaviours'
import { preVisitCards } from './preVisitCards'
import { answersInWords, preVisitChoices } from './preVisitChoices'
import { prefill } from './PreVisitScheduleAppointModalCtrl'
import type { PreVisitRegistration } from './preVisitRecords'
import type { PreVisitScheduleAppointModalCtrl } from './PreVisitScheduleAppointModalCtrl'
import RegistrationFields from './registration_fields.vue'

const known = { language: 'SPA', is_student: true, relation_to_guarantor: 'SP' }

test.each([
  ['the member\'s own visit', { isForSelf: true, isUpdate: false }, known, known],
  ['a first visit', { isForSelf: true, isUpdate: false }, {}, { language: 'ENG', relation_to_guarantor: 'SE' }],
  ['somebody else\'s visit', { isForSelf: false, isUpdate: false }, known, { language: 'ENG' }],
  ['a form that is changed', { isForSelf: false, isUpdate: true }, known, known],
  ['codes that are numbers, and what was never answered', { isForSelf: true, isUpdate: true }, { ...known, marital_status: 1, student: null }, { ...known, marital_status: '1' }],
])('the form begins with what is known: %s', (_, opening, registration, answers) => {
  expect(prefill(registration as PreVisitRegistration, { ...opening, mayBeStudent: true })).toEqual(answers)
})

test('a list that the client doesn\'t keep is not asked for', () => {
  const vm = { answers: {} } as PreVisitScheduleAppointModalCtrl
  const form = mount(RegistrationFields, {
    props: { vm, choices: preVisitChoices({ mapping: { language: { ENG: 'ENGLISH' }, country_of_origin: {} } }) },
    global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  expect(form.text()).toContain('Language')
  expect(form.text()).not.toMatch(/Country|status|relation/)
})

test('answers are shown in words, the guarantor only when it is somebody else', () => {
  const choices = preVisitChoices({ mapping: {
    language: { ENG: 'ENGLISH', FRE: 'FRENCH', SPA: 'SPANISH' }, relation_to_guarantor: { SE: 'SELF', SP: 'SPOUSE' }, marital_status: { 1: 'MARRIED' },
  } })
  const guarantor = { guarantor_first_name: 'Ben', guarantor_last_name: 'Fenwick' }
  const labels = (relation_to_guarantor: string) =>
    answersInWords({ interpreter: 'N', marital_status: 1 as never, relation_to_guarantor, ...guarantor }, choices).map(({ label }) => label)
  expect(labels('SE')).not.toContain('Guarantor\'s name')
  expect(labels('SP')).toEqual(expect.arrayContaining(['Guarantor\'s name', 'Marital status']))
})

test('a chosen card is sent with the form, even before its own record has come', () => {
  const { IdCardsService } = Orvia.services
  vi.spyOn(IdCardsService, 'getCardTypes').mockResolvedValue([])
  vi.spyOn(IdCardsService, 'getForForm').mockReturnValue(new Promise(() => {}))
  const cards = preVisitCards(Orvia.services, () => {})
  cards.choose({ id: 4, front_image: 'front.png' })
  expect(cards.documents).toMatchObject([{ document_type: 'insurance_card', member_card_id: 4 }])
})

test('a card whose record comes late neither keeps the form open nor leads back to it', async () => {
  const { IdCardsService } = Orvia.services
  vi.spyOn(IdCardsService, 'getCardTypes').mockResolvedValue([])
  let answer!: (card: object) => void
  vi.spyOn(IdCardsService, 'getForForm').mockReturnValue(new Promise((done) => { answer = done }))
  const cards = preVisitCards(Orvia.services, () => {})
  cards.openEntry('insurance_card', 4)
  await flushPromises()
  expect([cards.screen, isSendingAnything()]).toEqual(['entry', false])
  cards.leave()
  answer({ id: 4, front_image: 'front.png', card_type: null })
  await flushPromises()
  expect([cards.screen, cards.types]).toEqual([undefined, []])
})
