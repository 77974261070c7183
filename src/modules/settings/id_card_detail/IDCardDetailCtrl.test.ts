/*
 * Plays through the card detail controller with stubbed requests, mostly to pin down what happens
 * when answers arrive late, out of order or not at all. The tests change the form, hold back or
 * release an answer, and then compare what was sent with what the form shows. `flushPromises`
 * between the steps matters, since the form is filled after both the card and its types have
 * arrived.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import '@/services'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import '@/shared/commonUtils/later'
import '../id_cards/IdCardsService'
import { IDCardDetailCtrl } from './IDCardDetailCtrl'

// With this right, and a card that is neither drawn nor restricted, `mayEdit` is true. Otherwise
// `share` would open its dialog without saving first.
vi.mock('@/core/guard/mayChange', () => ({ mayChange: () => true }))
const { services } = Orvia
Orvia.service('mixPanelService', () => ({ trackEvent: () => {} }) as never)
Orvia.service('printerService', () => ({}) as never)
Orvia.rootScope.notification = { next: () => {} }

test('a changed card is saved before it is mailed, and a photo taken meanwhile stays', async () => {
  const { IdCardsService, modalService } = services
  vi.spyOn(IdCardsService, 'getCardTypes').mockResolvedValue([{ label: 'Dental', value: 'dental' }])
  vi.spyOn(IdCardsService, 'getCardDetail').mockResolvedValue({ id: 5, card_type: 'dental', name: 'Mine', front_image: '/old.jpg' } as never)
  // Keeps the save pending until the test calls `answer`, which leaves time to take another photo
  // in between.
  let answer!: (card: object) => void
  const save = vi.spyOn(IdCardsService, 'updateCard').mockReturnValue(new Promise((resolve) => { answer = resolve as never }))
  const open = vi.spyOn(modalService, 'open').mockReturnValue({ result: new Promise(() => {}) } as never)
  const vm = IDCardDetailCtrl(services, { params: { cardId: 5 } } as never)
  await flushPromises()

  vm.form.onCrop('data:image/jpeg;base64,AAAA', 'front_image')
  vm.share()
  await flushPromises()
  // The data URL's front part is gone from what is sent, and the dialog waits because the save is
  // still pending.
  expect([save.mock.lastCall![1].front_image, open.mock.calls.length]).toEqual(['AAAA', 0])
  vm.form.onCrop('data:image/jpeg;base64,BBBB', 'back_image')
  answer({ front_image: '/new.jpg', back_image: null })
  await flushPromises()
  // The front photo is the one that was sent, so the URL from the answer replaces it. The back
  // photo came after the request was built, so it stays as unsaved data, and the dialog now opens
  // once.
  expect([vm.form.cardFrontImage, vm.form.cardBackImageData, open.mock.calls.length]).toEqual(['/new.jpg', 'BBBB', 1])
})

test('what another tab has saved isn\'t undone by the next change', async () => {
  const { IdCardsService } = services
  const card = { id: 5, card_type: 'dental', name: 'Old', front_image: '/old.jpg' }
  vi.spyOn(IdCardsService, 'getCardTypes').mockResolvedValue([{ label: 'Dental', value: 'dental' }])
  vi.spyOn(IdCardsService, 'getCardDetail').mockResolvedValue({ ...card } as never)
  vi.spyOn(IdCardsService, 'getForForm').mockResolvedValue({ ...card, name: 'New' })
  const save = vi.spyOn(IdCardsService, 'updateCard').mockResolvedValue({} as never)
  const vm = IDCardDetailCtrl(services, { params: { cardId: 5 } } as never)
  await flushPromises()
  // Coming back to the page reads the card again. Nothing is changed here yet, so "New" goes into
  // both the card and the form.
  document.dispatchEvent(new Event('visibilitychange'))
  await flushPromises()
  vm.form.onCrop('data:image/jpeg;base64,AAAA', 'back_image')
  vm.update()
  await flushPromises()
  // The name now equals the stored one and is left out. Comparing with "Old" would have sent a
  // name nobody changed here. `toEqual` ignores the undefined `front_image`.
  expect(save.mock.lastCall![1]).toEqual({ back_image: 'AAAA' })
})

test('late answers from before undo neither a newer one nor what is saved here meanwhile', async () => {
  const { IdCardsService } = services
  const card = { id: 5, card_type: 'dental', name: 'Old', front_image: '/old.jpg' }
  vi.spyOn(IdCardsService, 'getCardTypes').mockResolvedValue([{ label: 'Dental', value: 'dental' }])
  vi.spyOn(IdCardsService, 'getCardDetail').mockResolvedValue({ ...card } as never)
  vi.spyOn(IdCardsService, 'updateCard').mockResolvedValue({} as never)
  const answers: ((name: string) => void)[] = []
  // Collects one resolver per request, so `answers.at(-1)` settles the latest request and
  // `answers.at(-2)` the one before it.
  vi.spyOn(IdCardsService, 'getForForm').mockImplementation(() => new Promise((resolve) => {
    answers.push((name) => resolve({ ...card, name } as never))
  }))
  const comeBack = () => document.dispatchEvent(new Event('visibilitychange'))
  const vm = IDCardDetailCtrl(services, { params: { cardId: 5 } } as never)
  await flushPromises()
  const arrive = async (which: number, name: string) => {
    answers.at(which)!(name)
    await flushPromises()
    return vm.form.data.cardName
  }

  comeBack()
  comeBack()
  // The newer answer is released first and replaces `card.data`. The older request started from
  // the previous card, no longer matches, and is skipped.
  expect([await arrive(-1, 'Newer'), await arrive(-2, 'Old')]).toEqual(['Newer', 'Newer'])
  // This request starts before the save and is answered after it. By then the save has replaced
  // `card.data`, so the late name must not overwrite "Mine".
  comeBack()
  vm.form.data.cardName = 'Mine'
  vm.update()
  await flushPromises()
  expect(await arrive(-1, 'Newer')).toBe('Mine')
  // `updateCard` answered without a photo.
  expect(vm.form.cardFrontImage).toBe('/old.jpg')
})

test('after a failed try only that goes out once more', async () => {
  const { IdCardsService } = services
  vi.spyOn(IdCardsService, 'getCardTypes').mockResolvedValue([{ label: 'Dental', value: 'dental' }, { label: 'Other', value: 'other' }])
  vi.spyOn(IdCardsService, 'getCardDetail').mockResolvedValue({ id: 5, card_type: 'dental', name: 'Mine' } as never)
  // All calls are compared at the end, so those recorded by earlier tests have to be cleared
  // first.
  const save = vi.spyOn(IdCardsService, 'updateCard').mockReset().mockRejectedValue(new ApiError(500, { status: 500, data: {}, config: {} } as never))
  const vm = IDCardDetailCtrl(services, { params: { cardId: 5 } } as never)
  await flushPromises()
  // The first round fails with "other", which may have reached the server all the same. Going back
  // to "dental" matches the loaded card, yet the type is sent again because it is still in
  // `unsure`. The name never changed, so it stays out of both requests.
  for (const type of ['other', 'dental']) {
    vm.form.data.selectedCardType = { label: type, value: type }
    await vm.update()
  }
  expect(save.mock.calls.map(([, { card_type, name }]) => [card_type, name])).toEqual([['other', undefined], ['dental', undefined]])
})
