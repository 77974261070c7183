import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import { sending } from '@/core/sending/sending'
import { sameSession } from '@/core/storage/sameSession'
import { translate } from '@/core/texts/texts'
import { RollbackAccountCtrl } from '../modals/RollbackAccountCtrl'

/** What only demonstration members can do with their account. */
export function demoAccount({ accountsService, commonUtils, modalService, myChartUtils, profileService }: Services) {
  const ask = (paragraph: string, confirmed: () => Promise<void>) => commonUtils.genericInfoModal({
    heading: translate('Are you Sure...'), paragraphs: [paragraph], hideClose: true,
    buttons: [
      { id: 'confirm-action', text: translate('Yes'), class: 'orvia-btns__primary', onClick: confirmed },
      { id: 'cancel-action', text: translate('Cancel'), class: 'orvia-btns__secondary' },
    ],
  })

  const vm = reactive({
    isMyChartConnected: computed(() => myChartUtils.isMyChartConnected()),
    rollback: sending((error) => Object.values(refusalsOf(error))[0]
      ?? translate('An error occurred while triggering rollback for this account'), { mayRepeat: true }),
    disconnecting: sending(() => translate('An error occurred while disconnecting mychart for this account'), { mayRepeat: true }),

    confirmRollbackAccount: () => ask(
      translate('Once you rollback, all data would be reset to default for this account.'), rollBack),
    confirmMyChartDisconnect: () => ask(
      translate('Connection will be removed for this account but the existing data will persist.'), disconnect),
  })

  const rollBack = () => vm.rollback.send(async () => {
    await profileService.rollbackDemoUser()
    // The reset account needs a new session, so sign out, whatever page the member is on.
    const isHere = sameSession()
    const signOut = () => { if (isHere()) accountsService.logout(true) }
    modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.rollbackAccountMessageModal, controller: RollbackAccountCtrl, backdrop: 'static',
      keyboard: false,
    }).result.then(signOut, signOut)
  })

  const disconnect = () => vm.disconnecting.send(async () => {
    await profileService.disconnectMychart()
    // MyChart is disconnected, even if the profile can't be loaded.
    await profileService.refreshProfileCache().catch(() => { Orvia.rootScope.externalServiceIdDict = undefined })
  }, () => {
    commonUtils.genericInfoModal({
      heading: translate('MyChart disconnected successfully.'), hideClose: true,
      buttons: [{ id: 'confirm-action', text: translate('Ok') }],
    })
  }, { success: translate('MyChart disconnected successfully.') })
  return vm
}
