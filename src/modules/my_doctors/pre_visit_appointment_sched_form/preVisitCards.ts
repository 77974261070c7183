import { computed, reactive, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { isAlike } from '@/core/sending/isAlike'
import { contains } from '@/core/texts/contains'
import { isCalled } from '@/core/texts/isCalled'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { cardForm, sendingCard } from '@/modules/settings/add_id_card/cardForm'
import type { IdCard, IdCardEntry, IdCardType } from '@/modules/settings/id_cards/IdCardsService'
import { asPicture } from '@/shared/digital_card/asPicture'
import type { CardSide } from '@/shared/digital_card/card_photo.vue'
import type { CardKind, PreVisitDocument } from './preVisitRecords'

const { IDENTIFICATION_CARD_TYPES, UPDATE_RESTRICTED_CARD: { RED_CARD } } = OV_CONSTANTS

export const CARDS = {
  insurance_card: {
    heading: 'Primary Insurance', edit: 'View and edit primary insurance card', add: 'Add a photo of insurance card',
    addNew: 'Add a new insurance card', purpose: 'primary insurance', isOwnType: (type: string) => contains(type, 'Insurance') || contains(type, translate('Insurance')),
  },
  id_card: {
    heading: 'Identification Card', edit: 'View and edit identification card', add: 'Add a photo of identification card',
    addNew: 'Add a new identification card', purpose: 'primary identification',
    isOwnType: (type: string) => isCalled(type, ...IDENTIFICATION_CARD_TYPES),
  },
}
export const cardKinds = Object.keys(CARDS) as CardKind[]

/** Cards that the platform draws come as markup. */
export const pictureOf = (side?: string | null) =>
  side?.trimStart().startsWith('<') ? asPicture(side) : side ?? undefined

const typeOf = ({ card_type: value, card_type_display_value: label }: IdCard): IdCardType | undefined => value ? { label: label || value, value } : undefined

/** The insurance card and the ID card for a visit, from the wallet or newly added. */
export function preVisitCards(services: Services, track: (event: string) => void, dialog?: object) {
  const { IdCardsService } = services
  const entry = cardForm(services, 'Digital Wallet - Digital Wallet - Add Card - ')

  const vm = reactive({
    chosen: {} as Partial<Record<CardKind, PreVisitDocument>>,
    /** The card that is being chosen, added or changed. */
    kind: 'insurance_card' as CardKind,
    screen: undefined as 'wallet' | 'entry' | undefined,
    wallet: undefined as Loading<IdCard[]> | undefined,
    entry,
    /** For adding and editing. Choosing a card only needs the right to see it. */
    mayChange: mayChange('digitalWallet'),
    /** Full record of the card that is edited. Missing for a new card. */
    record: undefined as Loading<IdCard> | undefined,
    edited: computed((): IdCard | undefined => vm.record?.data),
    /** New cards need photos. Those of some existing cards can't be replaced. */
    mayChangePhotos: computed((): boolean =>
      !vm.edited || (!vm.edited.svg_card && vm.edited.source !== RED_CARD)),
    /** Types for this kind of card come first. An edited card keeps its type, even if new cards can't have it. */
    types: computed((): IdCardType[] => {
      const { isOwnType } = CARDS[vm.kind]
      const own = vm.edited && typeOf(vm.edited)
      const offered = recordsOf(entry.cardTypes.data)
      const all = own && !offered.some(({ value }) => value === own.value) ? [...offered, own] : offered
      return [...all.filter(({ value }) => isOwnType(value)), ...all.filter(({ value }) => !isOwnType(value))]
    }),
    documents: computed((): PreVisitDocument[] => cardKinds.flatMap((kind) => vm.chosen[kind]?.front_image ? vm.chosen[kind] : [])),
    saving: sendingCard(entry, (): Markup => translateMarkup(vm.edited
      ? 'An error occurred while updating card. Please try again later.' : 'An error occurred while adding card. Please try again later.')),
    fill: (documents?: PreVisitDocument[] | null) => {
      vm.chosen = Object.fromEntries(recordsOf(documents).map((one) => [one.document_type, one]))
    },
    openWallet, choose, openEntry, save,
    remove(kind: CardKind) { delete vm.chosen[kind] },
    /** Photos are only tracked for new cards. */
    takePhoto: (file: File, side: CardSide) => vm.edited ? entry.cropPhoto(file, side) : entry.onImageChange(file, side),
    back() {
      track(`${vm.screen === 'wallet' ? 'Digital Wallet card' : vm.record ? 'Edit Card' : 'Add Card'} - Clicked Back`)
      vm.leave()
    },
    leave: () => leaving(() => { if (!vm.saving.isSending) vm.screen = undefined }),
  })
  /** The card's data when the form opened, to notice changes. */
  let filledIn = ''
  const leaving = askToLeave(() => vm.screen === 'entry'
    && (!!(entry.cardFrontImageData || entry.cardBackImageData) || JSON.stringify(entry.data) !== filledIn), dialog)

  function openWallet(kind: CardKind) {
    if (!vm.chosen[kind]?.front_image) track(`Clicked ${CARDS[kind].add}`)
    if (vm.wallet) void vm.wallet.load()
    else vm.wallet = loading(findCards)
    Object.assign(vm, { kind, screen: 'wallet' })
  }

  const findCards = async () => recordsOf(await IdCardsService.getForForm<IdCard[]>()).filter(({ front_image }) => front_image)

  /** Uses the card at once, and adds details when its full record arrives. */
  function take(kind: CardKind, card: IdCard) {
    const show = ({ back_image, card_type, display_text, front_image, id, name: label }: IdCard) => {
      const name = label || display_text
      vm.chosen[kind] = {
        document_type: kind, member_card_id: id, front_image, back_image, card_type, card_label: name === card_type ? undefined : name,
      }
    }
    show(card)
    IdCardsService.getForForm<IdCard>(card.id).then((full) => { if (vm.chosen[kind]?.member_card_id === card.id) show(full) }, () => {})
  }
  function choose(card: IdCard) {
    track(`Selected ${CARDS[vm.kind].heading}`)
    vm.screen = undefined
    take(vm.kind, card)
  }

  function openEntry(kind: CardKind, id?: number) {
    const { addNew, edit, heading } = CARDS[kind]
    track(id ? `${heading} - Clicked ${edit}` : `Digital Wallet card - Clicked ${addNew}`)
    vm.saving.failure = undefined
    Object.assign(vm, { kind, screen: 'entry', record: id ? loading(() => IdCardsService.getForForm<IdCard>(id)) : undefined })
    fillEntry()
  }
  function fillEntry() {
    const { edited } = vm
    const type = edited && typeOf(edited)
    Object.assign(entry, {
      data: { selectedCardType: type, cardName: [type?.value, type?.label].includes(edited?.name) ? '' : edited?.name },
      cardFrontImage: pictureOf(edited?.front_image), cardFrontImageData: undefined, frontCardSizeError: undefined,
      cardBackImage: pictureOf(edited?.back_image), cardBackImageData: undefined, backCardSizeError: undefined,
    })
    filledIn = JSON.stringify(entry.data)
  }
  watch(() => vm.edited, (edited) => { if (edited) fillEntry() })

  async function save() {
    const { cardBackImageData, cardFrontImageData, data: { cardName, selectedCardType } } = entry
    if (!selectedCardType || !entry.cardFrontImage) return
    const { label, value: card_type } = selectedCardType
    const changes: Partial<IdCardEntry> = {
      name: cardName || label, card_type, ...cardFrontImageData && { front_image: cardFrontImageData },
      ...cardBackImageData && { back_image: cardBackImageData },
    }
    Object.assign(entry, { frontCardSizeError: undefined, backCardSizeError: undefined })
    const { edited, kind } = vm
    // The wallet before saving: `found` needs it to recognise the new card.
    const before = vm.wallet?.data
    await vm.saving.send(() => edited ? IdCardsService.updateCard(edited.id, changes) : IdCardsService.saveNewCard(changes as IdCardEntry), (saved) => {
      if (!edited) track(`Added ${CARDS[kind].heading}`)
      // Photos are never removed, so keep those that the answer leaves out.
      const card = {
        ...edited, ...saved, front_image: saved.front_image ?? entry.cardFrontImage, back_image: saved.back_image ?? entry.cardBackImage,
      }
      // The same card may be chosen as insurance card and as ID card, so update both.
      for (const one of cardKinds) if (one === kind || isSameId(vm.chosen[one]?.member_card_id, card.id)) take(one, card)
      Object.assign(vm, { screen: undefined, wallet: undefined })
    }, edited || !before ? { about: edited } : {
      about: kind,
      // Compare the name, too: another card may be new in the wallet.
      found: async () => (await findCards()).find((card) => isAlike(card.name, changes.name) && !before.some(({ id }) => isSameId(id, card.id))),
      entry: changes, correct: ({ id }) => IdCardsService.updateCard(id, changes),
    })
  }

  return vm
}
export type PreVisitCards = ReturnType<typeof preVisitCards>
