import { OV_CONSTANTS } from '@/core/constants/first'
import { openAddress } from '@/core/native/openAddress'
import { Orvia } from '@/core/orvia'
import type { Redirect, RouteParams } from '@/core/routes'

/** Redirects an old address to `state`, with its parameters. */
export const forward = (state: string, more: RouteParams = {}): Redirect =>
  Object.assign((params: RouteParams) => ({ state, params: { ...params, ...more } }), { leadsTo: state })

/** A link that confirms a new e-mail address leads to sign-in. The old session ends only in the app, without a request to the platform. */
export const toEmailUpdateSignIn: Redirect = ({ uid, token }) => {
  Orvia.services.accountsService.logout(true, null, {
    uid, token, typeOfModal: OV_CONSTANTS.TYPE_OF_MODAL.emailUpdateVerify,
  })
}

export const toNewEncounter: Redirect = () => ({
  state: 'clinical_summary',
  params: { isShowModal: true, typeOfModal: OV_CONSTANTS.TYPE_OF_MODAL.encounters },
})

/** Replaces all overrides of feature flags with the query parameters. A parameter may be just the end of a flag's name. */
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
