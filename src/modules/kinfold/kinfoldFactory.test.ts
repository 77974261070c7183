import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/core/storage/appStorage'
import { encodeParams } from '@/core/wayBack'
import './kinfoldFactory'

test('parents are asked about children who have come of age, and about nobody else', async () => {
  const asyncModal = vi.fn(async () => {})
  const viewBirthdayModal = vi.fn(async () => {})
  const child = (id: number, age: number | undefined, show_birthday_modal = true) =>
    ({ id, age, show_birthday_modal, username: `c${id}`, display_text: 'Ben Marsh' })
  Orvia.service('modalService', () => ({ stack: [] }) as never)
  Orvia.service('commonUtils', () => ({ asyncModal }) as never)
  Orvia.service('kinfoldService', () => ({
    viewBirthdayModal, getAgeOfConsent: async () => 13,
    getKinfoldSwitchChoices: async () => [child(1, 12), child(2, 13), child(3, 15, false), child(4, undefined)],
  }) as never)

  await Orvia.services.kinfoldFactory.openBirthdayModal()
  await vi.waitFor(() => expect(viewBirthdayModal.mock.calls).toEqual([[2]]))
  expect(asyncModal.mock.calls).toMatchObject([[{ resolve: { child: { uuid: 'c2', name: 'Ben Marsh' } } }]])
})

test.each([
  ['past sign-in', { back: 'login', params: { next: 'kinfold', params: encodeParams({ acceptInviteToken: 'INV1' }) } }, 'INV1'],
  ['straight from Kinfold', { back: 'kinfold', params: { acceptInviteToken: 'INV1' } }, 'INV1'],
  ['to sign-in for something else', { back: 'login', params: { next: 'labs', params: encodeParams({ id: 3 }) } }, undefined],
])('finds the invitation that led %s', (_, way, token) => {
  expect(Orvia.services.kinfoldFactory.getKinfoldInviteToken({ params: encodeParams(way) })).toBe(token)
})

test.each([
  ['however it is written', 'ada@sample.test', true], ['and no other', 'nell@sample.test', false], ['not where none is given', undefined, false],
])('knows the member\'s own address, %s', (_, typed, isOwn) => {
  Orvia.service('emailStoreService', () => ({ getOriginalUserEmail: () => 'Ada@Sample.test' }) as never)
  expect(Orvia.services.kinfoldFactory.isEmailSameAsLoggedInUserEmail(typed)).toBe(isOwn)
})
