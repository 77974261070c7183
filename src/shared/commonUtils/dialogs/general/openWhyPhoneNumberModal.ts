/*
 * Explains in an information dialog why the member's phone number is wanted. Its only button
 * dismisses the dialog instead of closing it, so `result` rejects even then, and a caller that
 * waits for it must handle that.
 */
import { isVelmont } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import { translate } from '@/core/texts/texts'
import { openInfoModal } from './genericInfoModal'

export function openWhyPhoneNumberModal() {
  const modal: ModalInstance = openInfoModal({
    icon: 'icon-communication-phone',
    heading: translate('Why do you need my primary number?'),
    paragraphs: [translate('We only use your number to send notifications and reminders.')],
    crossMixpanelEvent: isVelmont() ? 'What do you do with my mobile number? - Clicked x' : '',
    buttons: [
      { id: 'closeAction', text: translate('Close'), class: 'orvia-btns__secondary', onClick: () => modal.dismiss() },
    ],
  })
  return modal
}
