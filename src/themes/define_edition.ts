import type { Edition, Palette, ThemeUrls } from './edition'
import { outsideViews } from './outside_views'
import { palette } from './palette'

type Own = Partial<Omit<Edition, 'PALETTE' | 'THEME_URLS'>> & Pick<Edition, 'APP_PORTAL' | 'CLIENT_NAME'> & {
  PALETTE?: Partial<Palette>
  THEME_URLS?: Partial<ThemeUrls>
}

/** The edition's pictures lie in `public/themes/<folder>`: `logo.svg`, `logo-light.svg` and `icon.svg`. */
function themeUrls(folder: string): ThemeUrls {
  const at = `themes/${folder}`
  const [onWhite, onDark, mark] = [`${at}/logo.svg`, `${at}/logo-light.svg`, `${at}/icon.svg`]
  return {
    header_logo: onWhite, logo_menu: onWhite, logo_green: onWhite, logo_theme: onWhite, logo_onboarding: onWhite,
    onboarding_logo: onWhite, logo_big: onWhite, phs_logo: onWhite, subscribe_logo: onWhite, about_logo: onWhite,
    logo_banner: onWhite,
    logo: onDark, logo_theme_other: onDark, product_logo_dark: onDark,
    store_icon: mark, logoPlain: mark, logo_square: '',
    covidBanner: 'images/covid/covid-banner.svg',
    fluShotExamRoom: 'images/covid/flu-shot-exam-room.svg',
    groupExercise: 'images/group-exercise.svg',
    myChartBanner: 'images/my-chart-banner.svg',
    client_intro: 'images/portal_welcome.svg',
    introduction_icon: 'images/portal_welcome.svg',
    help_icon: 'images/help.svg',
    support_image: 'images/support.svg',
    support_image_2: 'images/support-chat.svg',
    doctor_image: 'images/my_doctor/doctor.svg',
    explore_menu: 'images/menu-explore.svg',
    spinner: 'images/loading.svg',
    doctor_sample_invoice: 'images/sample_physician_bill.svg',
    hospital_sample_invoice: 'images/sample_hospital_bill.svg',
    demo_images: {
      welcome1: 'images/one-stop-shop.svg',
      welcome2: 'images/personalized-healthcare.svg',
      welcome3: 'images/health-takes-village.svg',
    },
    knowledge_center_images: ['icon-wellness', 'icon-communication-counselor', 'icon-books', 'icon-gradcap'],
    appStoreLink: `https://apps.example/${folder}`,
    playStoreLink: `https://play.example/${folder}`,
  }
}

export function defineEdition(folder: string, own: Own): Edition {
  const colors = { ...palette, ...own.PALETTE }
  return {
    PORTAL: own.APP_PORTAL,
    APP_NAME: own.CLIENT_NAME,
    COPYRIGHT_NAME: own.CLIENT_NAME,
    HEALTH_SYSTEM: own.CLIENT_NAME,
    THEME_PROGRESS_BAR_COLORS: [colors.primaryBase, colors.green, colors.yellow, colors.orange, colors.red],
    BAR_GRAPH_COLORS: [colors.primaryBase, colors.primaryBaseLg],
    CHAT_WIDGET_COLOR: colors.primaryBase,
    STATUS_BAR_COLORS: { default: colors.brand },
    CLIENT_REGISTRATION_FLOW: false,
    ALLOW_IN_NETWORK: false,
    BASE_API_URL: '',
    SHOW_POWERED_BY: false,
    HAS_PRODUCT_LOGO: false,
    ...outsideViews,
    ...own,
    PALETTE: colors,
    THEME_URLS: { ...themeUrls(folder), ...own.THEME_URLS },
  }
}
