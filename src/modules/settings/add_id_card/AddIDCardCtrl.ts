/*
 * Runs the form that adds a card to the wallet. The fields and photo handling come from
 * `cardForm`, onto which this puts sending and leaving. A save goes out with a snapshot of the
 * entries; if its answer is lost, the wallet is searched for the card instead of adding it twice.
 * Success leads to the wallet with the new card's id.
 */
import { askToLeave, leavePage } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { additions } from '@/core/sending/additions'
import { isAlike } from '@/core/sending/isAlike'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { IdCard } from '../id_cards/IdCardsService'
import { returnTo } from '../insurance/returnTo'
import { cardForm, sendingCard } from './cardForm'

/** Adds a card to the wallet. Other forms with card photos pass their own `record`. */
export function AddIDCardCtrl(services: Services, { record }: { record?: object }) {
  const { IdCardsService, mixPanelService } = services
  const form = cardForm(services, 'Digital Wallet - Digital Wallet - Add Card - ', { record })
  // Extends the form object itself, so the refusals that `sendingCard` writes to `form` show up in
  // `vm`.
  const vm = Object.assign(form, {
    adding: sendingCard(form, () => translateMarkup(
      'An error occurred while adding card. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')),
    addIdCard, goBack,
  })

  // Created with the form, so that cards already in the wallet can be told from one added later.
  const added = additions(() => IdCardsService.getForForm<IdCard[]>().then(recordsOf))
  // A chosen type alone is not worth a question; a photo or a typed label is.
  askToLeave(() => !!vm.cardFrontImageData || !!vm.cardBackImageData || !!vm.data.cardName)

  async function addIdCard() {
    const { cardBackImageData, cardFrontImageData, data: { cardName = '', selectedCardType } } = vm
    // Without a front photo or a type nothing is sent, tracked or reported.
    if (!cardFrontImageData || !selectedCardType) return
    const { label, value: card_type } = selectedCardType
    // Refusals of an earlier try must not stand beside the result of this one.
    vm.frontCardSizeError = vm.backCardSizeError = undefined
    vm.mixPanelEventCall(`Clicked Add card - ${label}`)
    // An empty label counts as none: with the type "Dental Insurance" the card gets that name.
    // `back_image` is left out altogether when there is no photo.
    const card = {
      name: cardName || label, card_type, front_image: cardFrontImageData, ...cardBackImageData ? { back_image: cardBackImageData } : {},
    }
    await vm.adding.send(() => IdCardsService.saveNewCard(card), ({ id }) => {
      // Tracks the label as typed, so it is empty where the card took the name of its type.
      mixPanelService.trackEvent(OV_CONSTANTS.DIGITAL_WALLET_MIXPANEL_TEXT, { type: 'Custom Card', name: cardName, card_type })
      return returnTo('id_cards', { replace: true }, { card: id })
    }, {
      // Another tab or a new plan may have added a card meanwhile, so look for one with the same name.
      found: () => added.find((cards) => cards.filter(({ name }) => isAlike(name, card.name))),
      entry: card, correct: ({ id }) => IdCardsService.updateCard(id, card),
      success: translate('[[name]] has been added', { name: card.name }),
    })
  }

  function goBack() {
    vm.mixPanelEventCall('Clicked Cancel')
    void leavePage(() => leadBack('id_cards'))
  }
  return vm
}
export type AddIDCardCtrl = ReturnType<typeof AddIDCardCtrl>
