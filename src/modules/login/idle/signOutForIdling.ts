import { Orvia } from '@/core/orvia'

export function signOutForIdling() {
  const { rootScope, services: { accountsService, appStorage, commonUtils, modalService } } = Orvia
  modalService.dismissAll()
  commonUtils.updateMixpanelText('Login Page', 'Login Page')
  rootScope.hasSessionEnded = true
  accountsService.logout(!appStorage.get('auth_token'))
}
