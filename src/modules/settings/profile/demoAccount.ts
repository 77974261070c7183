import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { sameSession } from '@/core/storage/sameSession'
import { translate } from '@/core/texts/texts'
import { RollbackAccountCtrl } from '../modals/RollbackAccountCtrl'

interface Page { isLoading: boolean, isMyChartConnected: boolean, apiError?: unknown }

/** What only demonstration members can do with their account. */
export function demoAccount(vm: Page, { commonUtils, modalService, myChartUtils, profileService }: Services) {
  const ask = (paragraph: string, confirmed: () => Promise<void>) => commonUtils.genericInfoModal({
    heading: translate('Are you Sure...'), paragraphs: [paragraph], hideClose: true,
    buttons: [
      { id: 'confirm-action', text: translate('Yes'), class: 'orvia-btns__primary', onClick: confirmed },
      { id: 'cancel-action', text: translate('Cancel'), class: 'orvia-btns__secondary' },
    ],
  })

  async function rollBack() {
    const isStillHere = sameSession()
    try {
      await profileService.rollbackDemoUser()
    } catch (error) {
      vm.apiError = Object.values(refusalsOf(error))[0]
        ?? translate('An error occurred while triggering rollback for this account')
      return
    }
    if (!isStillHere()) return
    modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.rollbackAccountMessageModal, controller: RollbackAccountCtrl,
      size: 'SIZE_414', windowClass: 'animate-bottom', backdrop: 'static', keyboard: false,
    })
  }

  async function disconnect() {
    const isStillHere = sameSession()
    vm.isLoading = true
    try {
      await profileService.disconnectMychart()
      // It is disconnected, whether the profile tells so or not.
      await profileService.refreshProfileCache().catch(() => {})
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
      vm.apiError = translate('An error occurred while disconnecting mychart for this account')
      return
    } finally {
      vm.isLoading = false
    }
    if (!isStillHere()) return
    vm.isMyChartConnected = myChartUtils.isMyChartConnected()
    commonUtils.genericInfoModal({
      heading: translate('MyChart disconnected successfully.'), hideClose: true,
      buttons: [{ id: 'confirm-action', text: translate('Ok') }],
    })
  }

  return {
    confirmRollbackAccount: () => ask(
      translate('Once you rollback, all data would be reset to default for this account.'), rollBack),
    confirmMyChartDisconnect: () => ask(
      translate('Connection will be removed for this account but the existing data will persist.'), disconnect),
  }
}
