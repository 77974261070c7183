import { Orvia } from '@/core/orvia'

export function signOutForIdling() {
  const { accountsService, appStorage, commonUtils, modalService } = Orvia.services
  const isGuest = appStorage.get('is_guest_session', false)
  modalService.dismissAll()
  commonUtils.updateMixpanelText('Login Page', 'Login Page')
  accountsService.logout()
  // Sign-out leads members to sign-in, but leaves it to others where guests go.
  if (isGuest) void commonUtils.goToState('login', {}, undefined, undefined, undefined, false, true)
}
