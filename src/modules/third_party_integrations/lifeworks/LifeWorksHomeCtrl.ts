import { onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import type { InAppBrowser } from '@/core/native/bridge'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { openLifeWorksApp } from './openLifeWorksApp'

/** Introduces the counselling partner. */
export function LifeWorksHomeCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, deviceService, mixPanelService, profileService } = services
  const newest = latest()
  let browser: InAppBrowser | undefined
  onScopeDispose(() => browser?.close())

  const vm = reactive({
    title: commonUtils.getTranslatedTitle('lifeworks'),
    isOpening: false,
    start,
    goBack: () => { void commonUtils.goBackToState(params.params, 'dashboard') },
  })

  async function start() {
    mixPanelService.trackEvent(OV_CONSTANTS.TALK_TO_DOCTOR_SEARCH_MIXPANEL_TEXT, { type: 'Lifeworks Direct SSO' })
    if (!deviceService.isMobileApp) return leadOn('life_works_sso', { internalRedirect: true })
    vm.isOpening = true
    await newest(profileService.refreshProfileCache().catch(() => {}))
    browser = await openLifeWorksApp(services, newest, () => { vm.isOpening = false })
  }
  return vm
}
export type LifeWorksHomeCtrl = ReturnType<typeof LifeWorksHomeCtrl>
