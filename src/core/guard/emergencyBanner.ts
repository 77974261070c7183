import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'

export interface EmergencyBannerSettings {
  enable_emergency_banner?: boolean
  text?: string
  spanish_text?: string
  banner_text?: string
}

/** Runs at every change of page. The client's `emergency_banner_settings` win over its general settings. */
export function refreshEmergencyBanner() {
  const { rootScope, services: { appStorage, dynamicSettingsService } } = Orvia
  const token = appStorage.get('auth_token')
  rootScope.EMERGENCY_BANNER_SETTINGS = {}

  const features = dynamicSettingsService.clientFeatures().then(({ general_settings, appointments, status }) => {
    rootScope.SCHEDULING_FOR_OTHER = appointments?.enable_scheduling_for_others
    // If the features can't be read, keep the banner: hiding it would last until sign-out.
    return status === undefined ? general_settings?.enable_emergency_banner : true
  })
  const configurations = dynamicSettingsService.clientConfigurations()
  Promise.all([features, configurations]).then(([isWanted, { emergency_banner_settings: own }]) => {
    // The settings may arrive after sign-out or a switch to another member. Then drop them.
    if (appStorage.get('auth_token') !== token) return
    const banner: EmergencyBannerSettings = { ...own, enable_emergency_banner: own?.enable_emergency_banner ?? isWanted }
    banner.banner_text = OV_CONSTANTS.GENERAL_ENGLISH_LANG.includes(rootScope.currentLangCode!)
      ? banner.text : banner.spanish_text || banner.text
    rootScope.EMERGENCY_BANNER_SETTINGS = banner
    if (!banner.enable_emergency_banner) {
      appStorage.set(OV_CONSTANTS.showEmergencyBanner, false)
      rootScope.showEmergencyBanner = false
    }
  }, () => {})
}

declare module '../orvia' {
  interface RootScope {
    EMERGENCY_BANNER_SETTINGS?: EmergencyBannerSettings
    SCHEDULING_FOR_OTHER?: boolean
    showEmergencyBanner?: boolean
    currentLangCode?: string
  }
}
