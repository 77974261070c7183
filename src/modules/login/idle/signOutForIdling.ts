import { Orvia } from '@/core/orvia'

export function signOutForIdling() {
  const { accountsService, commonUtils, modalService } = Orvia.services
  modalService.dismissAll()
  commonUtils.updateMixpanelText('Login Page', 'Login Page')
  accountsService.logout()
}
