import type { OutsideViews } from './outside_views'

/** What one client edition sets. Screens read parts of it as app-wide values. */
export interface Edition extends OutsideViews {
  /** Edition code: the `App-Portal` header, and what the code compares where editions differ. */
  APP_PORTAL: string
  PORTAL: string
  CLIENT_NAME: string
  APP_NAME: string
  COPYRIGHT_NAME: string
  /** Who treats the members, where the app has a name of its own. */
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
  /** A sponsor's mark takes the place of the product's. */
  CUSTOM_SPONSER?: boolean
  FAVICON_IN_HEADER?: string
  /** Pages of the client's patient portal, behind its own address. */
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

/** Pictures, by their place in the app, and the stores of the edition's phone app. */
export type ThemeUrls = Record<
  // The logo: for white pages, for dark fields and as a mark alone.
  | 'header_logo' | 'logo_menu' | 'logo_green' | 'logo_theme' | 'logo_onboarding' | 'onboarding_logo' | 'logo_big'
  | 'phs_logo' | 'subscribe_logo' | 'about_logo'
  | 'logo' | 'logo_theme_other' | 'product_logo_dark'
  | 'store_icon' | 'logoPlain' | 'logo_banner' | 'logo_square'
  // Things
  | 'covidBanner' | 'fluShotExamRoom' | 'groupExercise' | 'myChartBanner' | 'client_intro' | 'introduction_icon'
  | 'help_icon' | 'support_image' | 'support_image_2' | 'doctor_image' | 'explore_menu' | 'spinner'
  | 'appStoreLink' | 'playStoreLink', string
> & {
  demo_images: Record<'welcome1' | 'welcome2' | 'welcome3', string>
  /** Icon classes: the knowledge center gives its n-th category the n-th. */
  knowledge_center_images: string[]
  patientPortalLink?: string
  doctor_sample_invoice?: string
  hospital_sample_invoice?: string
}
