import { onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import type { InAppBrowser } from '@/core/native/bridge'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { whileHere } from '@/core/whileHere'
import { openLifeWorksApp } from './openLifeWorksApp'

/** Introduces the counselling partner. */
export function LifeWorksHomeCtrl(services: Services) {
  const { commonUtils, deviceService, mixPanelService, profileService } = services
  const here = whileHere()
  let browser: InAppBrowser | undefined
  onScopeDispose(() => browser?.close())

  const vm = reactive({
    title: commonUtils.getTranslatedTitle('lifeworks'),
    isOpening: false,
    start,
    goBack: () => { void leadBack('dashboard') },
  })

  async function start() {
    mixPanelService.trackEvent(OV_CONSTANTS.TALK_TO_DOCTOR_SEARCH_MIXPANEL_TEXT, { type: 'Lifeworks Direct SSO' })
    if (!deviceService.isMobileApp) return leadOn('life_works_sso', { internalRedirect: true })
    vm.isOpening = true
    await here(profileService.refreshProfileCache().catch(() => {}))
    browser = await openLifeWorksApp(services, here, () => { vm.isOpening = false })
  }
  return vm
}
export type LifeWorksHomeCtrl = ReturnType<typeof LifeWorksHomeCtrl>
