import { configConstant } from '@/core/environment'
import { isNobodysPage } from '@/core/guard/withoutSession'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import { closeScreens, views } from '@/core/screens'
import { forgetMember } from '@/core/storage/forgetWithMember'
import { leaveThroughPortal } from './leaveThroughPortal'

/**
 * Forgets the member: on screen, in storage, in every cache. Then sign-in opens. Without parameters for it somebody else goes on
 * by themselves, and keeps what they have brought.
 */
export function endSession(loginStateParams?: RouteParams, occasion: 'hand-over' | 'expiry' | 'sign-out' = 'sign-out') {
  const { services } = Orvia
  const { appStorage, Divurodarez } = services
  const token = appStorage.get<string>('auth_token')
  const isSaml = appStorage.get<UserInfo>('user_info')?.isSamlLogin

  // Visitors keep their page: nothing in it is of a member. The token may have run out.
  const wasSignedIn = !!token || !!Divurodarez.headers.authorization
  if (wasSignedIn) {
    services.modalService.dismissAll()
    // Whoever goes on may have begun to type there.
    if (loginStateParams || !isNobodysPage(router.globals.current.name)) closeScreens()
  }
  forgetMember(token ? occasion : 'expiry')
  Divurodarez.deleteAuthHeader()

  if (loginStateParams) {
    // Where sign-in is open already, a link from a letter has to open it anew. Or it was to open, and another page came between.
    const signIn = () => openSignIn(loginStateParams, wasSignedIn || !views.length || !!loginStateParams.typeOfModal)
    if (isSaml && token) leaveThroughPortal(token, signIn)
    else signIn()
  }

  if (!configConstant.IS_MOBILE) readTermAgain()
  Orvia.broadcast('destroyMrc', true)
  services.$mixPanel.registerBasicSuperProperties()
  Orvia.broadcast('isLoggedIn', false)
  Orvia.broadcast('showHideMenu', true)
}

/** In place of the page that was left, which "back" could only lead to sign-in again. */
const openSignIn = (params: RouteParams, reload: boolean) => void leaveFor('login', params, { reload, replace: true })

/** The word for Kinfold is the client's again, not the member's own, unless the next one has signed in meanwhile. */
function readTermAgain() {
  const { appStorage, dynamicSettingsService, kinfoldService } = Orvia.services
  dynamicSettingsService.anonymousDynamicSettings()
    .then(({ kinfold_term }) => { if (!appStorage.get('auth_token')) kinfoldService.setKinfoldTerm(kinfold_term, true) }, () => {})
}

declare module '@/core/orvia' {
  interface AppEvents {
    /** The guided tour of the record connection ends. */
    destroyMrc: [ended: boolean]
  }
}
