import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { useGuestSignIn } from '@/modules/login/sign_in/guestSignIn'

const EVENT = `${OV_CONSTANTS.GUEST_MIXPANEL_TEXT} - Login guest access`

/** Opens one screen to visitors from an outside link, once they have passed the captcha. */
export function GuestCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, commonUtils, loginFactory, mixPanelService } = services
  const next = params.next as string | undefined || 'dashboard'
  const nextParams = params.facilityId ? { facilityId: params.facilityId } : {}
  const { entering, enter } = useGuestSignIn()
  const vm = reactive({ ajaxLoading: false, hasTried: false, entering, signIn })

  /** Calls `open` when a dialog closes, unless the browser's "Back" has closed it. */
  const unlessLeaving = (open: () => void) => () => { if (!router.globals.transition) open() }

  function askWhetherHuman() {
    commonUtils.openCaptchaModal(() => { void signIn() }, unlessLeaving(remind), EVENT)
  }
  function remind() {
    commonUtils.genericInfoModal({
      heading: translate('Must complete reCaptcha to continue'),
      buttons: [{ id: 'okayAction', text: translate('Okay') }],
      finallyCallback: unlessLeaving(askWhetherHuman),
    })
  }

  async function signIn() {
    vm.ajaxLoading = vm.hasTried = true
    // After a successful sign-in, stay busy until the wanted screen opens.
    vm.ajaxLoading = await enter(next, nextParams)
  }

  function start(isOn: boolean) {
    if (appStorage.get('auth_token') || !isOn) return loginFactory.redirectUser(next, nextParams, 'dashboard')
    services.$googleTagManager.trackEvent('reRoutedToRecaptchaFromExternalFacilityProfileLink')
    mixPanelService.trackEvent(EVENT)
    askWhetherHuman()
  }

  // Visitors wait for the feature flags, which may not have loaded yet when a link opens this page.
  if (appStorage.get('auth_token')) start(false)
  else {
    const stop = watch(() => Orvia.rootScope.guestRouteEnabled, (isOn) => {
      if (typeof isOn !== 'boolean') return
      queueMicrotask(() => stop())
      start(isOn)
    }, { immediate: true })
  }
  return vm
}
export type GuestCtrl = ReturnType<typeof GuestCtrl>
