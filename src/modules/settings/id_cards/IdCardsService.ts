import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { checkForFirstOnboardingToDoCompleted } from '@/modules/onboarding/firstTodo'
import type { DigitalCard } from '@/shared/digital_card/digital_card.vue'

export interface IdCardType {
  /** Names a card that has no label of its own. */
  label: string
  value: string
}

/** Each side is the URL of a photo, or the drawing itself for cards that the platform draws. */
export interface IdCard extends DigitalCard {
  /** The member's label. */
  name?: string
  back_image?: string | null
  card_type_display_value?: string
  /** Cards from the sources in `UPDATE_RESTRICTED_CARD` can't be changed or deleted. */
  source?: string | null
}

/** Photos go as the Base64 text of a JPEG, without the front part of a data URL. */
export interface IdCardEntry { name: string, card_type: string, front_image: string, back_image?: string }

export interface IdCardShare {
  card_id: number
  email: string
  /** The PDF is encrypted, and the recipient gets its password. */
  pdf_encryption: boolean
}

const { APIUrls: { endpoints }, ONBOARDING_TODOS: { DIGITAL_WALLET } } = OV_CONSTANTS

/** The digital wallet: photos of the member's cards, and the cards that the platform draws for them. */
export class IdCardsService {
  constructor(private services: Services) {}
  /** For requests whose failure the page shows itself. */
  #part = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more).inBackground()

  getCardTypes = () => this.#part(endpoints.card_types).get<IdCardType[]>().then(recordsOf)
  getCardChoices = () => this.services.Divurodarez.one(endpoints.id_cards).get<IdCard[]>().then(recordsOf)
  getCardDetail = (cardId: number) => this.services.Divurodarez.one(endpoints.id_cards, cardId).get<IdCard>()
  /** The wallet, or the card with this id, for forms that show the failure themselves. */
  getForForm = <Answer>(...id: number[]) => this.#part(endpoints.id_cards, ...id).get<Answer>()

  saveNewCard = checkForFirstOnboardingToDoCompleted(
    DIGITAL_WALLET.id, (body: IdCardEntry) => this.#part(endpoints.id_cards).post<IdCard>(body), 'saveNewCard')
  updateCard = checkForFirstOnboardingToDoCompleted(
    DIGITAL_WALLET.id, (cardId: number, changes: Partial<IdCardEntry>) =>
      this.#part(endpoints.id_cards, cardId).patch<IdCard>(changes), 'updateCard')
  removeCard = (cardId: number) => this.#part(endpoints.id_cards, cardId).remove()

  shareIDCard = (body: IdCardShare) => this.#part(endpoints.share_id_card).post(body)
}

declare module '@/core/orvia' {
  interface Services { IdCardsService: IdCardsService }
}
Orvia.service('IdCardsService', (services) => new IdCardsService(services))
