import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import { sending } from '@/core/sending/sending'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { CardSide } from '@/shared/digital_card/card_photo.vue'
import type { IdCardType } from '../id_cards/IdCardsService'

const { IMAGE_HEIGHT, IMAGE_WIDTH, MAX_UPLOAD_SIZE, settings: { BAD_REQUEST }, templateUrls } = OV_CONSTANTS

const emptyCard = () => ({
  data: {} as { selectedCardType?: IdCardType, cardName?: string },
  // Photos as URLs to show, and as plain Base64 to send.
  cardFrontImage: undefined as string | null | undefined,
  cardFrontImageData: undefined as string | undefined,
  cardBackImage: undefined as string | null | undefined,
  cardBackImageData: undefined as string | undefined,
  frontCardSizeError: undefined as string | undefined,
  backCardSizeError: undefined as string | undefined,
  /** A type was chosen, or the focus has left the label. Enables saving, even without a change. */
  isTouched: false,
})

/**
 * Type, label and photos of a wallet card. `event` is the prefix of the analytics
 * events. `photoCounts`: when a photo is tracked, once chosen or once cropped and kept.
 */
export function cardForm(
  { commonUtils, IdCardsService, mixPanelService, modalService }: Services, event: string,
  { record = {}, photoCounts = 'chosen' }: { record?: object, photoCounts?: 'chosen' | 'kept' } = {},
) {
  const vm = Object.assign(reactive(record), {
    ...emptyCard(), cardTypes: loading(() => IdCardsService.getCardTypes()),
    mixPanelEventCall, onImageChange, cropPhoto, onCrop, openCardTypeModal,
  })

  function mixPanelEventCall(action: string) {
    mixPanelService.trackEvent(event + action)
  }

  async function onImageChange(file: File, side: CardSide) {
    const track = () => mixPanelEventCall(`Selected add photo of ${side === 'front_image' ? 'front' : 'back'} of card`)
    if (photoCounts === 'chosen') track()
    const isKept = await cropPhoto(file, side)
    if (isKept && photoCounts === 'kept') track()
  }
  async function cropPhoto(file: File, side: CardSide) {
    vm[side === 'front_image' ? 'frontCardSizeError' : 'backCardSizeError'] = undefined
    const canvas = await commonUtils.openCropperModal(file, IMAGE_WIDTH / IMAGE_HEIGHT, null, 'Card').catch(() => undefined)
    return !!canvas && onCrop(canvas.toDataURL('image/jpeg'), side)
  }

  /** Keeps the photo unless it is too large. Returns whether it did. */
  function onCrop(photo: string, side: CardSide): boolean {
    const content = photo.slice(photo.indexOf(',') + 1)
    // Base64: four characters hold three bytes, "=" is padding.
    const isTooLarge = Math.floor(content.replace(/=+$/, '').length * 3 / 4) > MAX_UPLOAD_SIZE
    const refusal = isTooLarge ? translate('File size should be less than 10 MB') : undefined
    if (side === 'front_image') vm.frontCardSizeError = refusal
    else vm.backCardSizeError = refusal
    if (isTooLarge) return false
    if (side === 'front_image') Object.assign(vm, { cardFrontImage: photo, cardFrontImageData: content })
    else Object.assign(vm, { cardBackImage: photo, cardBackImageData: content })
    return true
  }

  function openCardTypeModal() {
    mixPanelEventCall('Clicked card type')
    modalService.open<IdCardType>({
      templateUrl: templateUrls.cardTypeModal,
      resolve: { cardTypes: vm.cardTypes, mixPanelParentEvent: event },
    }).result.then((type) => {
      vm.data.selectedCardType = type
      vm.isTouched = true
    }, () => {})
  }
  return vm
}

/** For sending the form. Refusals of a photo show at that photo. */
export const sendingCard = (
  form: Partial<ReturnType<typeof emptyCard>>, failure: () => Markup,
) => sending((error) => Object.values(refusalsOf(error)).join(' ') || failure(), {
  outcomes: {
    [BAD_REQUEST](error) {
      const { '': general, back_image, front_image } = refusalsOf(error)
      Object.assign(form, { frontCardSizeError: front_image, backCardSizeError: back_image })
      return general ?? (front_image || back_image ? undefined : failure())
    },
  },
})
