import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { cardForm } from './cardForm'

/** Puts a new card into the wallet. A form that takes card photos among other things hands over its own record. */
export function AddIDCardCtrl(services: Services, { record }: { record?: object }) {
  const { commonUtils, IdCardsService, mixPanelService } = services
  const newest = latest()
  const vm = Object.assign(cardForm(services, 'Digital Wallet - Digital Wallet - Add Card - ', record), {
    nonFieldErrors: undefined as string | undefined,
    apiError: undefined as Markup | undefined,
    ajaxLoading: false,
    addIdCard, goBack,
  })

  async function addIdCard() {
    const { cardBackImageData, cardFrontImageData, data: { cardName, selectedCardType } } = vm
    if (!cardFrontImageData || !selectedCardType) return
    const { label, value: card_type } = selectedCardType
    vm.ajaxLoading = true
    vm.frontCardSizeError = vm.backCardSizeError = vm.nonFieldErrors = vm.apiError = undefined
    vm.mixPanelEventCall(`Clicked Add card - ${label}`)
    try {
      const { id } = await newest(IdCardsService.saveNewCard({
        name: cardName || label, card_type, front_image: cardFrontImageData,
        ...cardBackImageData ? { back_image: cardBackImageData } : {},
      }))
      mixPanelService.trackEvent(OV_CONSTANTS.DIGITAL_WALLET_MIXPANEL_TEXT, { type: 'Custom Card', name: cardName, card_type })
      void openPage('id_cards', { card: id })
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
    vm.mixPanelEventCall('Clicked Cancel')
    void leadBack('id_cards')
  }
  return vm
}
export type AddIDCardCtrl = ReturnType<typeof AddIDCardCtrl>
