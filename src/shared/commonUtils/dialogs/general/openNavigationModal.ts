/*
 * Asks a question with two buttons, whose handlers settle the returned instance. A click outside
 * doesn't close it, because the backdrop is static.
 */
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { openInfoModal } from './genericInfoModal'

/** Asks before unsaved changes are lost: closed when the member leaves, dismissed when they stay. */
export function openNavigationModal() {
  // `leave` and `stay` are function declarations, so they can be used here although they stand
  // below.
  const modal: ModalInstance = openInfoModal({
    icon: 'icon-wait',
    heading: translate('Wait!'),
    paragraphs: [translate(
      "If you navigate away from this page, your changes won't be saved. Are you sure you want to leave?")],
    buttons: [
      { id: 'yes-action', text: translate("Yes, I'm Sure"), class: 'orvia-btns__primary', onClick: leave },
      { id: 'cancel-action', text: translate('Cancel'), class: 'orvia-btns__secondary', onClick: stay },
    ],
  }, 'static')

  function stay() {
    modal.dismiss()
  }
  // The unsaved data is reset before the dialog closes, so whoever waits for `result` finds the
  // forms already cleared.
  function leave() {
    Orvia.services.checkUnsavedForms.resetAllData()
    modal.close()
  }
  return modal
}
