import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { CardSide } from '@/shared/digital_card/card_photo.vue'
import type { IdCardType } from '../id_cards/IdCardsService'
import type { CardTypes } from './card_type_modal.vue'

const { DIGITAL_WALLET_MIXPANEL_TEXT, IMAGE_HEIGHT, IMAGE_WIDTH, MAX_UPLOAD_SIZE, templateUrls } = OV_CONSTANTS
const EVENT = 'Digital Wallet - Digital Wallet - Add Card - '

const emptyCard = () => ({
  data: {} as { selectedCardType?: IdCardType, cardName?: string },
  // Photos as data URLs, to show them, and as the bare Base64 text that is sent.
  cardFrontImage: undefined as string | undefined,
  cardFrontImageData: undefined as string | undefined,
  cardBackImage: undefined as string | undefined,
  cardBackImageData: undefined as string | undefined,
  frontCardSizeError: undefined as string | undefined,
  backCardSizeError: undefined as string | undefined,
  nonFieldErrors: undefined as string | undefined,
  apiError: undefined as Markup | undefined,
  ajaxLoading: false,
})

/** Puts a new card into the wallet. A form that takes card photos among other things hands over its own record. */
export function AddIDCardCtrl(
  { commonUtils, IdCardsService, mixPanelService, modalService }: Services, { record = {} }: { record?: object },
) {
  const cardTypes = loading(() => IdCardsService.getCardTypes())
  const vm = Object.assign(reactive(record), {
    ...emptyCard(), cardTypes, mixPanelEventCall, onImageChange, onCrop, openCardTypeModal, addIdCard, goBack,
  })
  const newest = latest()

  function mixPanelEventCall(action: string) {
    mixPanelService.trackEvent(EVENT + action)
  }

  async function onImageChange(file: File, side: CardSide) {
    mixPanelEventCall(`Selected add photo of ${side === 'front_image' ? 'front' : 'back'} of card`)
    const canvas = await commonUtils.openCropperModal(file, IMAGE_WIDTH / IMAGE_HEIGHT, null, 'Card').catch(() => undefined)
    if (canvas) onCrop(canvas.toDataURL('image/jpeg'), side)
  }

  function onCrop(photo: string, side: CardSide) {
    const content = photo.slice(photo.indexOf(',') + 1)
    // Four signs hold three bytes.
    const isTooLarge = content.length * 3 / 4 > MAX_UPLOAD_SIZE
    const refusal = isTooLarge ? translate('File size should be less than 10 MB') : undefined
    if (side === 'front_image') vm.frontCardSizeError = refusal
    else vm.backCardSizeError = refusal
    if (isTooLarge) return
    if (side === 'front_image') Object.assign(vm, { cardFrontImage: photo, cardFrontImageData: content })
    else Object.assign(vm, { cardBackImage: photo, cardBackImageData: content })
  }

  function openCardTypeModal() {
    mixPanelEventCall('Clicked card type')
    modalService.open<IdCardType>({
      templateUrl: templateUrls.cardTypeModal, size: 'SIZE_414', windowClass: 'animate-bottom',
      resolve: { cardTypes, mixPanelParentEvent: EVENT } satisfies CardTypes,
    }).result.then((type) => { vm.data.selectedCardType = type }, () => {})
  }

  async function addIdCard() {
    const { cardBackImageData, cardFrontImageData, data: { cardName, selectedCardType } } = vm
    if (!cardFrontImageData || !selectedCardType) return
    const { label, value: card_type } = selectedCardType
    vm.ajaxLoading = true
    vm.frontCardSizeError = vm.backCardSizeError = vm.nonFieldErrors = vm.apiError = undefined
    mixPanelEventCall(`Clicked Add card - ${label}`)
    try {
      const { id } = await newest(IdCardsService.saveNewCard({
        name: cardName || label, card_type, front_image: cardFrontImageData,
        ...cardBackImageData ? { back_image: cardBackImageData } : {},
      }))
      mixPanelService.trackEvent(DIGITAL_WALLET_MIXPANEL_TEXT, { type: 'Custom Card', name: cardName, card_type })
      void commonUtils.goToState('id_cards', { card: id }, 'add_id_card')
    } catch (error) {
      showFailure(error as ApiError)
    }
    vm.ajaxLoading = false
  }

  function showFailure(error: ApiError) {
    const { '': general, back_image, front_image } = refusalsOf(error)
    Object.assign(vm, { frontCardSizeError: front_image, backCardSizeError: back_image, nonFieldErrors: general })
    if (front_image || back_image || general || commonUtils.getExpectedExceptionStatusCodes().includes(error.status)) return
    vm.apiError = translateMarkup(
      'An error occurred while adding card. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
  }

  function goBack() {
    mixPanelEventCall('Clicked Cancel')
    void commonUtils.goToState('id_cards')
  }
  return vm
}
export type AddIDCardCtrl = ReturnType<typeof AddIDCardCtrl>
