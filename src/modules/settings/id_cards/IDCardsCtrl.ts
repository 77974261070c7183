/*
 * Backs the wallet's overview: it lists the cards, opens a card or the form for a new one, and
 * shows up to two dialogs on arrival. The notice about an inactive plan starts at once, while the
 * introduction waits for both the cards and the end of that notice. The cards are loaded again
 * through `whenSent`, but the introduction isn't repeated for later lists.
 */
import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import { belongTo } from '@/core/storage/owners'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import { whileHere } from '@/core/whileHere'
import type { IdCard } from './IdCardsService'

const { CLIENT_SLUGS, PLAN_INACTIVITY_SHOWN, templateUrls, USER_INTERACTIONS } = OV_CONSTANTS
const WALLET = 'Digital Wallet'
belongTo('signedIn', PLAN_INACTIVITY_SHOWN)

export function IDCardsCtrl(
  { appStorage, commonUtils, IdCardsService, mixPanelService, modalService, userInteractionService }: Services,
  { params }: ScreenInputs,
) {
  commonUtils.updateMixpanelText(WALLET, WALLET)
  titlePage(() => translate('ID Cards'))
  const track = (action: string) => mixPanelService.trackEvent(action, {}, true, WALLET, WALLET)

  // Cards without a front image are left out, which also affects `hasCards` in the introduction.
  // Drawn cards get their front side a second time as `svgFrontCard`.
  const vm = reactive({
    cards: loading(async () => (await IdCardsService.getCardChoices())
      .filter(({ front_image }) => front_image)
      .map((card) => card.svg_card ? { ...card, svgFrontCard: card.front_image! } : card)),
    hasWayBack: commonUtils.isBack({ params }),
    mayChange: mayChange('digitalWallet'),
    goBack, openCard,
    addCard: () => {
      track('Clicked Add new card')
      openForm()
    },
  })

  const openForm = () => { void openPage('add_id_card') }
  function goBack() {
    track('Clicked Back')
    void leadBack('profile')
  }
  function openCard({ card_type, id }: IdCard) {
    track(`Clicked Update existing card - ${card_type}`)
    void openPage('id_card_detail', { cardId: id })
  }

  /** Members see this notice once after each sign-in. */
  async function tellOfInactivePlan() {
    // An explicit `false` is needed for the notice. If the user info or its field is missing, the
    // plan's state is unknown and nothing is shown.
    if (THEME_CONSTANTS.APP_PORTAL !== CLIENT_SLUGS.PENDRA || appStorage.get(PLAN_INACTIVITY_SHOWN)
      || appStorage.get<{ is_plan_active?: boolean }>('user_info')?.is_plan_active !== false) return
    // Noted before the dialog opens, so leaving the page without closing it doesn't bring the
    // notice up again.
    appStorage.set(PLAN_INACTIVITY_SHOWN, true)
    await modalService.open({ templateUrl: templateUrls.planNotActiveModal, size: 'MD', windowClass: 'modal-center-vertical' })
      .result.catch(() => {})
  }
  // The promise is kept so that `introduce` can wait for it. A dismissed notice resolves as well,
  // because its rejection is caught.
  const hasBeenTold = whileHere()(tellOfInactivePlan())

  async function introduce(hasCards: boolean) {
    await hasBeenTold
    const dialog = await userInteractionService.openExplainerModal(USER_INTERACTIONS.SHOW_DIGITAL_WALLET_EXPLAINER_MODAL, {
      templateUrl: templateUrls.simpleExplainerModal, controller: 'DigitalWalletExplainerModalCtrl', size: 'SIZE_400',
      resolve: { hasCards },
    })
    // There may be no dialog to wait for. Closing it means "Add a Card" and opens the form, while
    // a dismissal leaves the member on this page.
    dialog?.result.then(openForm, () => {})
  }
  whenSent(() => vm.cards.load())
  // An empty array is truthy, so an empty wallet is introduced too, with `hasCards` as false.
  watch(() => vm.cards.data, (cards) => { if (cards) void introduce(cards.length > 0) }, { once: true })
  return vm
}
export type IDCardsCtrl = ReturnType<typeof IDCardsCtrl>
