/*
 * Records whether a member wants to hear about a portal that can't be connected yet. Both buttons
 * go through `answer`, which sends the choice first and leaves the dialog after that has
 * succeeded; on a failure it stays open with a message.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { providerIdOf } from '../../recordConnections'

interface Inputs { id: number, isPractice?: boolean, modalInstance: ModalInstance }

const { INTERESTED, NOT_INTERESTED } = OV_CONSTANTS.MEMBER_CONNECTION_INTEREST_CHOICES

/**
 * Joins a plain sentence with one that carries markup, so that the link to refresh and the email
 * address remain usable.
 */
function failure() {
  const what = translate('An error occurred while creating member connection interest.')
  const help = translateMarkup(
    '[[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
  return markup`${what} ${help}`
}

/** Asks whether the member wants a message once the portal can be connected. */
export function UnsupportedOrUnknownPortalModalCtrl({ doctorsService }: Services, { id, isPractice, modalInstance }: Inputs) {
  const vm = reactive({
    sending: sending(failure, { mayRepeat: true }),
    // Interest closes the dialog and a refusal dismisses it, so the opener can tell them apart.
    notifyMe: () => answer(INTERESTED, modalInstance.close),
    nevermind: () => answer(NOT_INTERESTED, modalInstance.dismiss),
  })
  function answer(notification_status: number, leave: () => void) {
    // Ignore a second answer until the first one is sent.
    if (vm.sending.isSending) return
    // `leave` is called without arguments, so the server's answer doesn't become the result of the
    // dialog.
    return vm.sending.send(
      () => doctorsService.memberConnectionInterest({ notification_status, ...providerIdOf(id, isPractice) }), () => leave(),
      { about: notification_status })
  }
  return vm
}
export type UnsupportedOrUnknownPortalModalCtrl = ReturnType<typeof UnsupportedOrUnknownPortalModalCtrl>
