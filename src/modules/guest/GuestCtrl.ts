import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'

const EVENT = `${OV_CONSTANTS.GUEST_MIXPANEL_TEXT} - Login guest access`

/** A link from outside leads visitors without an account to one screen, once they have shown that they are people. */
export function GuestCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, commonUtils, loginFactory, mixPanelService } = services
  const next = params.next as string | undefined || 'dashboard'
  const nextParams = params.facilityId ? { facilityId: params.facilityId } : {}
  const vm = reactive({ ajaxLoading: false, refusal: '', signIn })

  /** The browser's "back" closes a dialog, too, but then the visitor has changed their mind. */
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
    vm.ajaxLoading = true
    const refusal = await loginFactory.guestSignIn(next, nextParams)
    // Otherwise the wanted screen is on its way.
    if (refusal !== undefined) Object.assign(vm, { ajaxLoading: false, refusal })
  }

  function start(isOn: boolean) {
    if (appStorage.get('auth_token') || !isOn) return loginFactory.redirectUser(next, nextParams, 'dashboard')
    services.$googleTagManager.trackEvent('reRoutedToRecaptchaFromExternalFacilityProfileLink')
    mixPanelService.trackEvent(EVENT)
    askWhetherHuman()
  }

  // Whoever comes straight from outside is here before the flags.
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
