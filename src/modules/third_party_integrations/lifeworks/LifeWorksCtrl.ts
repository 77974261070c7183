import { onScopeDispose } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { postForm } from './postForm'

/** Signs the member in at the counselling partner, whose page replaces this one. */
export function LifeWorksCtrl({ appStorage, mixPanelService, profileService }: Services, { params }: ScreenInputs) {
  let isHere = true
  // After "Back" from the partner, browsers may restore this page still waiting. Then open the introduction.
  function comeBack({ persisted }: PageTransitionEvent) {
    if (persisted) void leaveFor<string>('lifeworks', { params: params.params }, { replace: true })
  }
  addEventListener('pageshow', comeBack)
  onScopeDispose(() => {
    isHere = false
    removeEventListener('pageshow', comeBack)
  })
  if (!params.internalRedirect) {
    mixPanelService.trackEvent(OV_CONSTANTS.TALK_TO_DOCTOR_SEARCH_MIXPANEL_TEXT, { type: 'Lifeworks SSO bypass' })
  }

  async function signIn() {
    await profileService.refreshProfileCache().catch(() => {})
    const token = appStorage.get<string>('auth_token')
    if (!isHere || !token) return
    const { jwt_token, RelayState } = params as { jwt_token?: string, RelayState?: string }
    // Let "Back" from the partner open the introduction: this page would only open the partner again.
    history.replaceState(history.state, '', router.stateService.href('lifeworks', { params: params.params }))
    postForm(configConstant.BASE_API_URL + OV_CONSTANTS.APIUrls.endpoints.lifeworks_sso, {
      token, ...RelayState && { RelayState }, ...jwt_token && { jwt_token },
    })
  }
  void signIn()
  return {}
}
