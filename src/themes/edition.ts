/** What one client edition sets. Screens read parts of it as app-wide values. */
export interface Edition {
  /** Edition code: the `App-Portal` header, and what the code compares where editions differ. */
  APP_PORTAL: string
  PORTAL: string
  CLIENT_NAME: string
  COPYRIGHT_NAME: string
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
}

export type Palette = Record<
  | 'black' | 'gray1' | 'gray2' | 'gray3' | 'gray4' | 'gray6'
  | 'gray7' | 'white' | 'red' | 'redLg' | 'orange' | 'yellow'
  | 'green' | 'blue' | 'yellowLg' | 'greenLg' | 'disabledColor' | 'transparent'
  | 'primaryActive' | 'brand' | 'blueish' | 'indigoish' | 'primaryBase' | 'secondary'
  | 'primaryBaseLg' | 'accentBase' | 'active' | 'primaryLight' | 'overlay' | 'redish'
  | 'orangish' | 'yellowish' | 'greenish' | 'violetish' | 'blackish' | 'whitish', string
>

export interface ThemeUrls {
  header_logo: string
  /** The logo for dark fields. */
  logo: string
  appStoreLink: string
  playStoreLink: string
}
