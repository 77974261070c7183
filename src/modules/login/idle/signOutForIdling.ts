import { reloadForNextMember } from '@/core/guard'
import { Orvia } from '@/core/orvia'
import { endInTab } from '@/core/storage/tab'

/** By the countdown's own button a member goes by their own wish. */
export function signOutForIdling(isWanted = false) {
  if (reloadForNextMember()) return
  const { rootScope, services: { accountsService, appStorage, commonUtils, modalService } } = Orvia
  modalService.dismissAll()
  commonUtils.updateMixpanelText('Login Page', 'Login Page')
  rootScope.hasSessionEnded = !isWanted
  const end = () => accountsService.logout(!appStorage.get('auth_token'))
  if (isWanted) end()
  else endInTab(end)
}
