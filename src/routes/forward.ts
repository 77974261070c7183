import { OV_CONSTANTS } from '@/core/constants/first'
import { openAddress } from '@/core/native/openAddress'
import { Orvia } from '@/core/orvia'
import type { Redirect, RouteParams } from '@/core/routes'

/** An address without a screen of its own leads on to `state` with the same parameters. */
export const forward = (state: string, more: RouteParams = {}): Redirect =>
  Object.assign((params: RouteParams) => ({ state, params: { ...params, ...more } }), { leadsTo: state })

/** A new e-mail address is confirmed by signing in; the old session ends without a word to the server. */
export const toEmailUpdateSignIn: Redirect = ({ uid, token }) => {
  Orvia.services.accountsService.logout(true, null, {
    uid, token, typeOfModal: OV_CONSTANTS.TYPE_OF_MODAL.emailUpdateVerify,
  })
}

export const toNewEncounter: Redirect = () => ({
  state: 'clinical_summary',
  params: { isShowModal: true, typeOfModal: OV_CONSTANTS.TYPE_OF_MODAL.encounters },
})

/** Each parameter of the address sets the flag whose name it ends; an address without any clears them all. */
export const overrideFlags: Redirect = () => {
  const { $featureFlags, commonUtils } = Orvia.services
  $featureFlags.override(commonUtils.getQueryStringParams(location.hash.split('?')[1]))
  return { state: 'dashboard' }
}

export const openLiveChat: Redirect = () => {
  Orvia.services.loginFactory.liveChat()
  return { state: 'support' }
}

export const openProviderMessages: Redirect = () => {
  void Orvia.services.dynamicSettingsService.memberDynamicSettings().then(({ client_info }) => {
    openAddress(client_info?.base_client_url, '_system')
  }, () => {})
  return { state: 'dashboard' }
}
