/*
 * Prepares the page about the app, with one tab for a text from the server and one for the
 * version. It starts on the version, index 1 of `tabList`, and `load` switches to index 0 only
 * when the feature is on and a text has arrived.
 */
import { reactive } from 'vue'
import { isVelmont } from '@/core/edition'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'

export function AboutCtrl({ dynamicSettingsService, mixPanelService }: Services) {
  const vm = reactive({
    apiLoading: true,
    appInfoFeatureIsEnabled: false,
    aboutUsContent: '',
    currentTab: 1 as number | undefined,
    tabList: [{ tab_id: 'aboutThisApp' }, { tab_id: 'appVersionInfo' }],
    goBack() {
      if (isVelmont()) mixPanelService.trackEvent('Clicked Back')
      void leadBack('profile')
    },
  })

  async function load() {
    const { general_settings } = await dynamicSettingsService.clientFeatures()
    // Leaving here keeps the initial state, and the second request is never sent.
    if (!general_settings?.enable_about_us_app_info) return
    const about = await dynamicSettingsService.getAboutUsContent()
    if (about) Object.assign(vm, { appInfoFeatureIsEnabled: true, aboutUsContent: about.about_us_content, currentTab: 0 })
  }
  // The version shows even if the text can't be loaded.
  load().catch(() => {}).finally(() => { vm.apiLoading = false })
  return vm
}
export type AboutCtrl = ReturnType<typeof AboutCtrl>
