import { reactive } from 'vue'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ModalInstance } from '@/shared/modal/modalService'
import { startConnection } from '../connect'
import type { BackRecord } from '../connect'
import { createMyChartMixPanelEvent } from '../myChartEvent'
import type { portalNames } from '../portalNames'

interface Inputs {
  modalInstance: ModalInstance
  back?: BackRecord
  request?: string
  names: Awaited<ReturnType<typeof portalNames>>
  paragraphs: string[]
  offersNoAccount: boolean
}

export function ConnectMyChartCtrl({ commonUtils, deviceService, profileService }: Services, inputs: Inputs) {
  const { back, modalInstance, names, offersNoAccount, paragraphs, request } = inputs
  const later = translate('Not Right Now')
  const vm = reactive({ nonDismissable: true, ajaxLoading: false, names, paragraphs, offersNoAccount, later, connect, leave, hasNoAccount })

  async function connect() {
    void createMyChartMixPanelEvent('Clicked Connect MyChart')
    vm.ajaxLoading = true
    try {
      await startConnection(request, back)
      if (deviceService.isMobileApp) modalInstance.close()
    } catch (error) {
      commonUtils.captureException(error)
      vm.ajaxLoading = false
    }
  }

  function leave(action: string) {
    void createMyChartMixPanelEvent(`Clicked ${action}`)
    modalInstance.dismiss()
  }

  async function hasNoAccount() {
    vm.ajaxLoading = true
    await profileService.updateMemberPreferences({ modal_flags: { does_not_have_mychart_account: true } }).catch(() => {})
    await profileService.refreshProfileCache().catch(() => {})
    modalInstance.dismiss()
  }

  // It names the member, so it must not stay when they have left.
  Orvia.listen('isLoggedIn', (isSignedIn) => { if (!isSignedIn) modalInstance.close() })
  return vm
}
export type ConnectMyChartCtrl = ReturnType<typeof ConnectMyChartCtrl>
