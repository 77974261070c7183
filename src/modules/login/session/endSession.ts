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
 * Forgets the member on screen, in storage and in every cache, then opens sign-in.
 * Without `loginStateParams` sign-in stays closed, as somebody else goes on here.
 */
export function endSession(loginStateParams?: RouteParams, occasion: 'hand-over' | 'expiry' | 'sign-out' = 'sign-out') {
  const { services } = Orvia
  const { appStorage, Divurodarez } = services
  const token = appStorage.get<string>('auth_token')
  const isSaml = appStorage.get<UserInfo>('user_info')?.isSamlLogin

  // Visitors keep their page, members don't. Once a member's token has
  // expired, only the request header shows that they were signed in.
  const wasSignedIn = !!token || !!Divurodarez.headers.authorization
  if (wasSignedIn) {
    services.modalService.dismissAll()
    // Pages that need no session stay open: the next person may have begun to type there.
    if (loginStateParams || !isNobodysPage(router.globals.current.name)) closeScreens()
  }
  forgetMember(token ? occasion : 'expiry')
  Divurodarez.deleteAuthHeader()

  if (loginStateParams) {
    // If a visitor has sign-in open already, only reload it for the dialog of an e-mailed link, or if no page shows yet.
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

/** Replaces the page that was left: "Back" to it would only lead to sign-in again. */
const openSignIn = (params: RouteParams, reload: boolean) => void leaveFor('login', params, { reload, replace: true })

/** Restores the client's word for Kinfold, unless the next member has signed in meanwhile. */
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
