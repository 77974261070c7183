import type { OutsideViews } from './outside_views'

/** The settings of one client edition. Some are copied to `rootScope` for templates. */
export interface Edition extends OutsideViews {
  /** Code of the edition: sent as the `App-Portal` header, and compared where editions differ. */
  APP_PORTAL: string
  PORTAL: string
  CLIENT_NAME: string
  APP_NAME: string
  COPYRIGHT_NAME: string
  /** Name of the health system, where the app has another name. */
  HEALTH_SYSTEM: string
  THEME_URLS: ThemeUrls
  PALETTE: Palette
  THEME_PROGRESS_BAR_COLORS: string[]
  BAR_GRAPH_COLORS: string[]
  CHAT_WIDGET_COLOR: string
  STATUS_BAR_COLORS: { default: string }
  CLIENT_REGISTRATION_FLOW: boolean
  ALLOW_IN_NETWORK: boolean
  BASE_API_URL: string
  SHOW_POWERED_BY: boolean
  HAS_PRODUCT_LOGO: boolean
  /** Shows a sponsor's logo instead of the product's. */
  CUSTOM_SPONSER?: boolean
  FAVICON_IN_HEADER?: string
  /** Paths in the client's patient portal. */
  SSO_URLS?: Partial<Record<'MESSAGING' | 'VISIT_SUMMARY' | 'MEDICATIONS' | 'LABS' | 'ALLERGIES' | 'CLINICAL_SUMMARY', string>>
}

export type Palette = Record<
  | 'black' | 'gray1' | 'gray2' | 'gray3' | 'gray4' | 'gray6'
  | 'gray7' | 'white' | 'red' | 'redLg' | 'orange' | 'yellow'
  | 'green' | 'blue' | 'yellowLg' | 'greenLg' | 'disabledColor' | 'transparent'
  | 'primaryActive' | 'brand' | 'blueish' | 'indigoish' | 'primaryBase' | 'secondary'
  | 'primaryBaseLg' | 'accentBase' | 'active' | 'primaryLight' | 'overlay' | 'redish'
  | 'orangish' | 'yellowish' | 'greenish' | 'violetish' | 'blackish' | 'whitish', string
>

/** Addresses of the edition's pictures and of its phone app in the stores. */
export type ThemeUrls = Record<
  // Logos: for white pages, for dark ones, and the symbol alone
  | 'header_logo' | 'logo_menu' | 'logo_green' | 'logo_theme' | 'logo_onboarding' | 'onboarding_logo' | 'logo_big'
  | 'phs_logo' | 'subscribe_logo' | 'about_logo'
  | 'logo' | 'logo_theme_other' | 'product_logo_dark'
  | 'store_icon' | 'logoPlain' | 'logo_banner' | 'logo_square'
  // Other pictures, and the phone app's addresses in the stores
  | 'covidBanner' | 'fluShotExamRoom' | 'groupExercise' | 'myChartBanner' | 'client_intro' | 'introduction_icon'
  | 'help_icon' | 'support_image' | 'support_image_2' | 'doctor_image' | 'explore_menu' | 'spinner'
  | 'appStoreLink' | 'playStoreLink', string
> & {
  demo_images: Record<'welcome1' | 'welcome2' | 'welcome3', string>
  /** Icon classes of the knowledge center's categories, in their order. */
  knowledge_center_images: string[]
  patientPortalLink?: string
  doctor_sample_invoice?: string
  hospital_sample_invoice?: string
}
