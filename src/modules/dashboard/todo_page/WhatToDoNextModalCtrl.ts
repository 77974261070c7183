/*
 * Builds the content of a dialog that suggests the to-do list as the next step. Agreeing opens the
 * list and closes the dialog, declining dismisses it.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { InfoModalContent } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { whyDoThem } from './todoWords'

export function WhatToDoNextModalCtrl(
  _: Services, { modalInstance, todoCount }: { modalInstance: ModalInstance, todoCount: number },
): InfoModalContent {
  // A count of 0 leaves the sentence out. Otherwise it ends in a space, because whyDoThem is
  // joined on directly.
  const news = todoCount ? `${translate('It looks like you have [[todoCount]] new to-dos.', { todoCount })} ` : ''
  return {
    heading: translate('Wondering what to do next?'),
    image: OV_CONSTANTS.images.todoList,
    paragraphs: [news + whyDoThem(), translate('Want to check them off your list now?')],
    buttons: [
      {
        text: translate('Yes, Let’s Get It Done!'),
        onClick: () => {
          // With false the to-do page marks its explainer as seen instead of opening it right
          // after this dialog.
          void openPage('todo_page', { showExplainerModal: false })
          modalInstance.close()
        },
      },
      { text: translate('Not right now'), class: 'orvia-btns__secondary', onClick: () => modalInstance.dismiss() },
    ],
  }
}
