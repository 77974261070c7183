import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { forgetMember } from '@/core/storage/forgetWithMember'
import { leaveThroughPortal } from './leaveThroughPortal'
import './sessionKeys'

/** Forgets the member: on screen, in storage, in every cache. Then sign-in opens. */
export function endSession(loginStateParams: RouteParams) {
  const { services } = Orvia
  const { appStorage } = services
  const token = appStorage.get<string>('auth_token')
  const isSaml = appStorage.get<UserInfo>('user_info')?.isSamlLogin

  forgetMember('sign-out')
  sessionStorage.removeItem('user')
  services.Divurodarez.deleteAuthHeader()

  // Visitors keep theirs: nothing in them is of a member.
  if (token) services.modalService.dismissAll()
  if (isSaml && token) leaveThroughPortal(token, loginStateParams)
  else openSignIn(loginStateParams)

  if (!configConstant.IS_MOBILE) readTermAgain()
  Orvia.broadcast('destroyMrc', true)
  // Whoever comes next is somebody else.
  services.$mixPanel.addSuperProperties({
    guest_user: false, distinct_id: undefined, demo_user: undefined, client: undefined,
  })
  services.$mixPanel.registerBasicSuperProperties()
  Orvia.broadcast('isLoggedIn', false)
  Orvia.broadcast('showHideMenu', true)
}

/** In place of the page that was left, which "back" could only lead to sign-in again. */
function openSignIn(params: RouteParams) {
  const replace = { location: 'replace' }
  void Orvia.services.commonUtils.goToState('login', params, undefined, undefined, undefined, false, true, replace)
}

/** The word for Kinfold is the client's again, not the member's own. */
function readTermAgain() {
  const { dynamicSettingsService, kinfoldService } = Orvia.services
  dynamicSettingsService.anonymousDynamicSettings()
    .then(({ kinfold_term }) => kinfoldService.setKinfoldTerm(kinfold_term ?? OV_CONSTANTS.DEFAULT_KINFOLD_TERM, true), () => {})
}

declare module '@/core/orvia' {
  interface AppEvents {
    /** The guided tour of the record connection ends. */
    destroyMrc: [ended: boolean]
  }
  interface RootScope { journeyPermission?: boolean }
}
