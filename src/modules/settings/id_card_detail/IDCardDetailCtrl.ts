import { computed, reactive, watch } from 'vue'
import { askToLeave, leavePage } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { lookFirst } from '@/core/sending/overNewest'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { whenBackInFront } from '@/core/whenBackInFront'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { asPicture, textsOf } from '@/shared/digital_card/asPicture'
import { cardForm, sendingCard } from '../add_id_card/cardForm'
import type { IdCard, IdCardEntry } from '../id_cards/IdCardsService'

const { DIGITAL_WALLET_MIXPANEL_TEXT, images, templateUrls, UPDATE_RESTRICTED_CARD } = OV_CONSTANTS

export function IDCardDetailCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, IdCardsService, mixPanelService, modalService, printerService } = services
  const form = cardForm(services, 'Digital Wallet - Digital Wallet - Update Card - ', { photoCounts: 'kept' })
  const cardId = Number(params.cardId)
  const card = loading(() => IdCardsService.getCardDetail(cardId))

  const vm = reactive({
    card, form,
    /** The form is filled with the card's data. */
    isReady: false,
    /** Changes of a failed save, which may have arrived all the same. So the next save sends these fields again. */
    unsure: {} as Partial<IdCardEntry>,
    isChanged: computed((): boolean => {
      const { card_type, name } = card.data ?? {}
      const { cardBackImageData, cardFrontImageData, data: { cardName, selectedCardType } } = form
      return Object.keys(vm.unsure).length > 0 || !!cardFrontImageData || !!cardBackImageData || (!!(name || cardName) && vm.name !== name) || (selectedCardType?.value ?? card_type) !== card_type
    }),
    saving: sendingCard(form, () => translateMarkup('An error occurred while updating card. Please contact us at [[email]].')),
    mayShare: mayChange('digitalWallet'),
    /** Cards that the platform has drawn, or an organisation has handed out, stay as they are. */
    mayEdit: computed((): boolean => mayChange('digitalWallet')
      && !card.data?.svg_card && card.data?.source !== UPDATE_RESTRICTED_CARD.RED_CARD),
    /** The images to show, print and mail, front first. */
    sides: computed((): string[] => card.data?.svg_card ? drawn().map(asPicture) : photos()),
    /** The texts on each side of a card that the platform has drawn. */
    texts: computed((): string[] => drawn().map(textsOf)),
    name: computed((): string => form.data.cardName || form.data.selectedCardType?.label || card.data?.name || ''),
    update, leaveLabel, share, print, remove,
    goBack: () => leavePage(goBack),
  })

  const photos = () => [form.cardFrontImage, form.cardBackImage].filter((side): side is string => !!side)
  const drawn = () => card.data?.svg_card && card.data.plan_active ? photos() : []

  askToLeave(() => vm.isReady && vm.mayEdit && vm.isChanged)

  const typeOf = ({ card_type }: IdCard) => form.cardTypes.data?.find(({ value }) => value === card_type)
  /** A name that only repeats the type is no label. */
  const labelOf = (shown: IdCard) => shown.name === typeOf(shown)?.label ? '' : shown.name
  // Runs again if the card types fail first and arrive later.
  function fill() {
    const { back_image, front_image } = card.data!
    Object.assign(form, {
      data: { selectedCardType: typeOf(card.data!), cardName: labelOf(card.data!) },
      cardFrontImage: front_image, cardBackImage: back_image,
    })
    vm.isReady = true
  }
  watch(() => !!card.data && !form.cardTypes.isLoading, (isKnown) => { if (isKnown && !(vm.isReady && vm.isChanged)) fill() })
  whenBackInFront(async () => ({ before: card.data, newer: await IdCardsService.getForForm<IdCard>(cardId) }), ({ before, newer }) => {
    // Skip the answer if the card was changed here meanwhile.
    if (!vm.isReady || card.data !== before || vm.isChanged || vm.saving.isSending) return
    card.data = newer
    fill()
  })

  watch(() => [form.cardFrontImageData, form.cardBackImageData], () => { vm.saving.failure = undefined })

  const track = (type: string, name?: string) => mixPanelService.trackEvent(DIGITAL_WALLET_MIXPANEL_TEXT, { type, name })

  function leaveLabel() {
    form.isTouched = true
    form.mixPanelEventCall('Entered label')
  }
  /** Sends only changed fields, as others may be newer elsewhere. A photo taken meanwhile stays for the next save. */
  function update(then = () => {}) {
    const kept = card.data!
    let { name } = vm
    const card_type = form.data.selectedCardType?.value ?? kept.card_type
    const isNew = (field: 'card_type' | 'name', value?: string) => field in vm.unsure || value !== kept[field]
    const changes = { ...isNew('card_type', card_type) && { card_type }, ...isNew('name', name) && { name } }
    Object.assign(vm.unsure, changes)
    const { cardBackImage, cardBackImageData: back, cardFrontImage, cardFrontImageData: front } = form
    const success = translate('Your changes are saved.')
    form.frontCardSizeError = form.backCardSizeError = undefined
    return vm.saving.send(async () => {
      // Without a label the card is named after its type, unless a label was saved elsewhere meanwhile.
      const follows = 'name' in changes && !form.data.cardName && !labelOf(kept)
      const label = follows && labelOf(await lookFirst(() => IdCardsService.getForForm<IdCard>(kept.id)))
      if (label) {
        name = changes.name = label
        form.data.cardName ||= label
      }
      return IdCardsService.updateCard(kept.id, { ...changes, front_image: front, back_image: back })
    }, (saved) => {
      // Photos can't be removed, so one that the answer leaves out is still there.
      const front_image = saved.front_image ?? cardFrontImage
      const back_image = saved.back_image ?? cardBackImage
      card.data = { ...kept, name, card_type, front_image, back_image }
      vm.unsure = {}
      if (form.cardFrontImageData === front) Object.assign(form, { cardFrontImage: front_image, cardFrontImageData: undefined })
      if (form.cardBackImageData === back) Object.assign(form, { cardBackImage: back_image, cardBackImageData: undefined })
      form.isTouched = false
      track('Update Card Details', kept.display_text)
      commonUtils.showSuccessToast(success)
      then()
    }, { success })
  }

  function print() {
    track('Print', vm.name)
    void printerService.printCard(vm.sides)
  }
  /** The platform mails the saved card, so changes are saved first. */
  function share(): void {
    if (vm.mayEdit && vm.isChanged) return void update(openShare)
    openShare()
  }
  const selectedCard = () => ({ id: card.data!.id, name: translate(vm.name) })
  function openShare() {
    modalService.open({
      templateUrl: templateUrls.shareCardModal, controller: 'ShareCardModalCtrl',
      resolve: { selectedCard: selectedCard() },
    }).result.then(({ email }) => {
      track('Share', vm.name)
      const done: ModalInstance = openInfoModal({
        image: images.thumbsUp, removeImgBg: true,
        heading: translate('[[select_card_text]] has been shared successfully.', { select_card_text: vm.name }),
        paragraphs: [translate(
          'You have shared your [[name]] with [[email]].  They should receive this in their inbox shortly!', { name: vm.name, email })],
        buttons: [{ id: 'confirm-action', text: translate('Done'), onClick: () => done.close() }],
      })
    }, () => {})
  }
  function remove() {
    modalService.open({
      templateUrl: templateUrls.genericInfoModal, controller: 'deleteIdCardModalCtrl', resolve: { selectedCard: selectedCard() },
    }).result.then(() => {
      track('Remove', card.data!.display_text)
      // Replace the page, so that "Back" doesn't lead to the deleted card.
      goBack({ replace: true })
    }, () => {})
  }
  function goBack(change?: { replace: true }) {
    form.mixPanelEventCall('Clicked Cancel')
    void leadBack('id_cards', {}, change)
  }
  return vm
}
export type IDCardDetailCtrl = ReturnType<typeof IDCardDetailCtrl>
