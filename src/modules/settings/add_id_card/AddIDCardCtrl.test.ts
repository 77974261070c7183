/*
 * Tests adding a wallet card: what is required, how refusals show, what happens when the answer to
 * a save is lost, and how another form shares the photo fields. The service spies are shared by
 * all tests. Before each one only `go` and `saveNewCard` are set back, so answers queued on
 * `wallet` must be used up by the test that queues them.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import '@/services'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import '@/shared/commonUtils/later'
import '../id_cards/IdCardsService'
import type { IdCard } from '../id_cards/IdCardsService'
import { AddIDCardCtrl } from './AddIDCardCtrl'

const { services } = Orvia
const dental = { label: 'Dental Insurance', value: 'dental' }
const saveNewCard = vi.spyOn(services.IdCardsService, 'saveNewCard')
const go = vi.spyOn(router.stateService, 'go').mockImplementation(() => undefined as never)
vi.spyOn(services.IdCardsService, 'getCardTypes').mockResolvedValue([dental])
/**
 * By default the wallet holds card 8. Answers queued with `Once` come first, in their order.
 */
const wallet = vi.spyOn(services.IdCardsService, 'getForForm').mockResolvedValue([{ id: 8 }])
Orvia.service('mixPanelService', () => ({ trackEvent: () => {} }) as never)

beforeEach(() => {
  go.mockClear()
  // The reset also drops a rejection that an earlier test has set; after it a save succeeds again
  // with card 9.
  saveNewCard.mockReset().mockResolvedValue({ id: 9 } as IdCard)
})
/**
 * The form of photo that the cropper's canvas gives. Only the part after the comma is sent.
 */
const jpeg = (content: string) => `data:image/jpeg;base64,${content}`

test('a card needs a type and a front photo; without a label it bears the name of its type', async () => {
  const vm = AddIDCardCtrl(services, {})
  // The back photo and a type aren't enough: `addIdCard` returns before it sends anything.
  vm.onCrop(jpeg('BACK'), 'back_image')
  vm.data.selectedCardType = dental
  await vm.addIdCard()
  expect(saveNewCard).not.toHaveBeenCalled()

  vm.onCrop(jpeg('FRONT'), 'front_image')
  await vm.addIdCard()
  // No label was typed, so the name comes from the type. Both photos have lost their data URL
  // prefix.
  expect(saveNewCard.mock.lastCall).toEqual([
    { name: 'Dental Insurance', card_type: 'dental', front_image: 'FRONT', back_image: 'BACK' },
  ])
  expect(go.mock.lastCall).toMatchObject(['id_cards', { card: 9 }, {}])
})

test('what the server refuses stands with its photo, and the entries stay', async () => {
  const vm = AddIDCardCtrl(services, {})
  vm.data = { selectedCardType: dental, cardName: 'My teeth' }
  vm.onCrop(jpeg('FRONT'), 'front_image')
  // The refusal of the photo must land at the front photo, the general one in `adding.failure`.
  const data = { data: { front_image: ['Too dark.'], non_field_errors: ['One card only.'] } }
  saveNewCard.mockRejectedValue(new ApiError(400, { status: 400, data, config: { url: '', method: 'POST', params: {} } }))
  await vm.addIdCard()
  expect(vm).toMatchObject({
    frontCardSizeError: 'Too dark.', adding: { failure: 'One card only.', isSending: false },
    cardFrontImageData: 'FRONT', data: { cardName: 'My teeth' },
  })
})

// Null is the wallet of a client who has no cards yet; looking for the new card must work from
// there too.
test.each([[[{ id: 8 }]], [null]])('a card whose answer is lost is found in the wallet that held %o, and not added once more', async (before) => {
  wallet.mockResolvedValueOnce(before)
  const vm = AddIDCardCtrl(services, {})
  vm.data.selectedCardType = dental
  vm.onCrop(jpeg('FRONT'), 'front_image')
  // Lets the form read the wallet as it was on opening, before the next answer is queued.
  await flushPromises()
  // The driver license came from another tab.
  wallet.mockResolvedValueOnce([{ id: 10, name: 'Driver license' }, { id: 9, name: 'Dental Insurance' }, { id: 8 }])
  // A 502 leaves open whether the card was saved, so the wallet is searched. Card 10 is new but
  // has another name, and card 8 has no matching name, which leaves 9.
  saveNewCard.mockRejectedValue(new ApiError(502, { status: 502, data: {}, config: { url: '', method: 'POST', params: {} } }))
  await vm.addIdCard()
  expect([saveNewCard.mock.calls.length, go.mock.lastCall]).toMatchObject([1, ['id_cards', { card: 9 }, {}]])
})

test('what is corrected after a lost answer reaches the card that was added all the same', async () => {
  const vm = AddIDCardCtrl(services, {})
  vm.data = { selectedCardType: dental, cardName: 'My teth' }
  vm.onCrop(jpeg('FRONT'), 'front_image')
  await flushPromises()
  const lost = new ApiError(504, { status: 504, data: {}, config: { url: '', method: 'POST', params: {} } })
  saveNewCard.mockRejectedValue(lost)
  // The first search fails as well, so the first try ends without knowing about the card. The
  // second search finds card 9 under the misspelt name that was sent.
  wallet.mockRejectedValueOnce(lost).mockResolvedValueOnce([{ id: 9, name: 'My teth' }, { id: 8 }])
  const updateCard = vi.spyOn(services.IdCardsService, 'updateCard').mockResolvedValue({ id: 9 } as IdCard)
  await vm.addIdCard()
  vm.data.cardName = 'My teeth'
  await vm.addIdCard()
  expect(saveNewCard).toHaveBeenCalledOnce()
  // The correction carries the whole card, not just the changed name. There is no `back_image`
  // because no such photo was taken.
  expect(updateCard).toHaveBeenCalledExactlyOnceWith(9, { name: 'My teeth', card_type: 'dental', front_image: 'FRONT' })
  expect(go.mock.lastCall).toMatchObject(['id_cards', { card: 9 }, {}])
})

test('a form that takes photos among other things finds them in its own record; too large a one is left out', async () => {
  // Already reactive, so the controller adds its fields to this very object, and `form` can be
  // read as the view model below.
  const form = reactive({ student: false })
  AddIDCardCtrl(services, { record: form })
  const toDataURL = vi.fn(() => jpeg('FRONT'))
  vi.spyOn(services.commonUtils, 'openCropperModal').mockResolvedValue({ toDataURL } as never)
  const vm = form as typeof form & AddIDCardCtrl
  await vm.onImageChange(new File([], 'card.jpg'), 'front_image')
  await flushPromises()
  expect(vm).toMatchObject({ student: false, cardFrontImage: jpeg('FRONT'), cardFrontImageData: 'FRONT' })

  // Base64 of so many zero bytes. The limit is checked on the size after decoding: 4 bytes give 6
  // characters and "==", and 6 * 3 / 4 rounded down is 4 again.
  const photoOf = (bytes: number) => Buffer.alloc(bytes).toString('base64')
  vm.onCrop(jpeg(photoOf(OV_CONSTANTS.MAX_UPLOAD_SIZE + 1)), 'front_image')
  // One byte too many: the refusal shows, and the earlier photo stays.
  expect([vm.cardFrontImageData, vm.frontCardSizeError]).toEqual(['FRONT', 'File size should be less than 10 MB'])
  const largest = photoOf(OV_CONSTANTS.MAX_UPLOAD_SIZE)
  // Exactly the limit is accepted, and accepting it clears the refusal.
  vm.onCrop(jpeg(largest), 'front_image')
  expect([vm.cardFrontImageData === largest, vm.frontCardSizeError]).toEqual([true, undefined])
})
