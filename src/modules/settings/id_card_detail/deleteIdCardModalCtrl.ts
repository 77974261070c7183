/*
 * Supplies the heading, text and buttons of a confirmation dialog for deleting a card. The delete
 * button sends the request and shows as busy meanwhile; success closes the dialog, which tells the
 * opener to leave the card's page. Cancelling dismisses it, and the card stays.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { SharedCard } from './ShareCardModalCtrl'

/** Asks before a card is deleted, and closes once it is. */
export function deleteIdCardModalCtrl(
  { IdCardsService }: Services, { modalInstance, selectedCard: { id, name } }: SharedCard & { modalInstance: ModalInstance },
) {
  const removing = sending(() => translateMarkup('An error occurred while deleting card. Please contact us at [[email]].'))
  const question = translate('You are about to delete this [[name]] from your account.', { name })
  const remove = () => removing.send(
    () => IdCardsService.removeCard(id), () => modalInstance.close(), { success: translate('Your card has been deleted.') })
  // `paragraphs` is computed so that a failure appears below the question while the dialog stays
  // open. Without one, `[question, []].flat()` leaves just the question.
  return reactive({
    image: OV_CONSTANTS.images.alert, removeImgBg: true, heading: translate('Delete [[name]]', { name }),
    paragraphs: computed(() => [question, removing.failure ?? []].flat()),
    buttons: [
      {
        id: 'delete-action', text: translate('Delete Card'), class: 'orvia-btns__secondary orvia-btns--danger',
        isBusy: computed(() => removing.isSending), onClick: remove,
      },
      { id: 'cancel-action', text: translate('Cancel'), class: 'orvia-btns__secondary', onClick: () => modalInstance.dismiss() },
    ],
  })
}
