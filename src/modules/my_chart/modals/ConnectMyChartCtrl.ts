/*
 * Drives the dialog that offers to connect the portal. The member can start the trip, put it off
 * or say that they have no account; starting and saving that answer run through the same
 * `connecting` object. How the dialog ends matters to `openConnectMychartModal`: a dismissal with
 * a reason leads the member back, while closing it or dismissing it without a reason doesn't.
 */
import { reactive } from 'vue'
import type { ModalInstance, ModalService } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { startConnection } from '../connect'
import type { BackRecord } from '../connect'
import { createMyChartMixPanelEvent } from '../myChartEvent'
import type { portalNames } from '../portalNames'

/**
 * What `openConnectMychartModal` resolves for the dialog, together with the dialog's own instance.
 */
interface Inputs {
  modalInstance: ModalInstance
  back?: BackRecord
  /**
   * If absent, `startConnection` takes the address from the member's settings.
   */
  request?: string
  names: Awaited<ReturnType<typeof portalNames>>
  paragraphs: string[]
  offersNoAccount: boolean
}

export function ConnectMyChartCtrl({ deviceService, modalService, profileService }: Services, inputs: Inputs) {
  const { back, modalInstance, names, offersNoAccount, paragraphs, request } = inputs
  const later = translate('Not Right Now')
  const vm = reactive({
    nonDismissable: true, names, paragraphs, offersNoAccount, later, connecting: connectingPortal(names), connect, leave, hasNoAccount,
  })

  function connect() {
    void createMyChartMixPanelEvent('Clicked Connect MyChart')
    // On the phone the app stays open behind the portal, so the dialog has to go. It is closed,
    // not dismissed, because going back is then up to the browser's exit handler.
    void vm.connecting.send(() => startConnection(request, back), () => { if (deviceService.isMobileApp) modalInstance.close() })
  }

  // The action serves as both the event's name and the reason for the dismissal, so it must not be
  // empty, or the member isn't led back.
  function leave(action: string) {
    void createMyChartMixPanelEvent(`Clicked ${action}`)
    modalInstance.dismiss(action)
  }

  /** If the member's answer can't be saved, the dialog opens again another time. */
  function hasNoAccount() {
    void vm.connecting.send(async () => {
      // Saved before the refresh, so that the profile loaded next can contain the answer.
      await profileService.updateMemberPreferences({ modal_flags: { does_not_have_mychart_account: true } }).catch(() => {})
      await profileService.refreshProfileCache().catch(() => {})
    }, () => modalInstance.dismiss('no account'))
  }

  closeWithSession(vm, modalService)
  return vm
}

export const connectingPortal = (names: Pick<Inputs['names'], 'myChartOrgNameShort'>) => sending(() => translate(
  'An unexpected error occurred while trying to connect to [[myChartOrgNameShort]]. We\'re currently looking into it. Please try again later.', names),
{ mayRepeat: true })

/** The dialog names the member, so it closes at sign-out. */
export function closeWithSession(vm: { nonDismissable: boolean }, modalService: ModalService) {
  // `dismissAll` gives no reason, which tells `openConnectMychartModal` not to go back to a page
  // of the ended session.
  Orvia.listen('isLoggedIn', (isSignedIn) => {
    if (isSignedIn) return
    vm.nonDismissable = false
    modalService.dismissAll()
  })
}
export type ConnectMyChartCtrl = ReturnType<typeof ConnectMyChartCtrl>
