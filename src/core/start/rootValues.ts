import type { OV_CONSTANTS as Constants } from '../constants'
import { OV_CONSTANTS } from '../constants/first'
import { forEdition, THEME_CONSTANTS } from '../edition'
import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import type { AnonymousSettings } from '../settings/dynamicSettingsService'
import { inBrowser } from '../storage/stored'

export const cookieAccepted = inBrowser<boolean>(OV_CONSTANTS.LOCAL_STORAGE_KEYS.cookieAccepted, 'device')

function editionValues() {
  const { THEME_NAME, PENDRA_PORTAL } = OV_CONSTANTS
  const edition = THEME_CONSTANTS
  const labelled = edition.APP_PORTAL === THEME_NAME.LARKFIELD ? 'neutral' : 'polar'
  return {
    themeUrls: edition.THEME_URLS,
    clientName: edition.CLIENT_NAME,
    portalName: edition.PORTAL,
    showPoweredBy: edition.SHOW_POWERED_BY,
    CUSTOM_SPONSER: edition.CUSTOM_SPONSER,
    isClient: edition.CLIENT_REGISTRATION_FLOW,
    hasProductLogo: edition.HAS_PRODUCT_LOGO,
    faviconInHeader: edition.FAVICON_IN_HEADER,
    isOrviaClient: edition.APP_PORTAL !== THEME_NAME.ORVIA,
    isPendraPortal: edition.APP_PORTAL === PENDRA_PORTAL,
    isVelmontVaccine: edition.APP_PORTAL === THEME_NAME.VELMONT,
    isOrvia: edition.APP_PORTAL === THEME_NAME.ORVIA,
    CLIENT_CONFIG: {
      feature_config: { labs: { abnormal_indicator_numberic: labelled, abnormal_indicator_non_numberic: 'neutral' } },
    },
  }
}

function outsideValues() {
  const { GOOGLE_MAPS_API_BASE_URL, GOOGLE_MAPS_URL } = OV_CONSTANTS.APIUrls.externalEndPoints
  return {
    MOBILE_APP_ID: configConstant.MOBILE_APP_ID,
    GOOGLE_GEO_API_KEY: configConstant.GOOGLE_GEO_API_KEY,
    googleMapsAPIUrl: GOOGLE_MAPS_API_BASE_URL + configConstant.GOOGLE_GEO_API_KEY,
    googleMapsUrl: GOOGLE_MAPS_URL,
    /** Link to the phone app, for the page's <head>. */
    appLink: `android-app://${configConstant.MOBILE_APP_ID}/https/${location.host}`,
  }
}

/** Values that all screens may read from the start. */
function startValues() {
  return {
    ...editionValues(),
    ...outsideValues(),
    // Most images, like the templates that show them, only come with the code behind sign-in.
    imagesUrls: OV_CONSTANTS.images as typeof Constants.images,
    isOnline: true,
    appLoading: false,
    toggle: false,
    cookieAccepted: cookieAccepted.get(),
    // At first true: pages may hide the banner before the settings say whether there is one.
    isSmartBannerPublished: true,
    mychartDatatileLoaderTime: OV_CONSTANTS.INITIAL_MYCHART_LOADTIME,
    useProviderSearchService: false,
    providerSearchConfig: {} as Record<string, unknown>,
  }
}

export const settingsValues = (settings: AnonymousSettings) => ({
  enable_analytics_service: settings.enable_analytics_service,
  send_events_to_mixpanel: settings.send_events_to_mixpanel,
  send_events_to_analytics: settings.send_events_to_analytics,
  analytics_service_base_url: settings.analytics_service_base_url,
  solv_registration_mrn: settings.solv_registration_mrn,
  showMobileAppBanner: settings.mobile_app_banner_enabled,
})

type StartValues = ReturnType<typeof startValues>
type SettingsValues = ReturnType<typeof settingsValues>

declare module '../orvia' {
  interface RootScope extends StartValues, Partial<SettingsValues> {
    /** Whether the native bridge is there. `configConstant.IS_MOBILE` says whether this is a phone build. */
    IS_MOBILE: boolean
    IS_ANDROID: boolean
    isMobileView: boolean
    CURRENT_LANGUAGE: string
  }
}

export const setStartValues = () => {
  // Holds until the settings name another address for support.
  Object.assign(Orvia.rootScope, startValues(), { supportEmail: forEdition(OV_CONSTANTS.CLIENT_SUPPORT_EMAIL) })
}
