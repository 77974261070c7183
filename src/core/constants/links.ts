/**
 * Collects addresses and link parts, which `index.ts` spreads into the top level of
 * `OV_CONSTANTS`, so a name used here must not recur in another table. The values differ in form.
 * `YOUTUBE_URL` and `PLAYER_VIMEO_URL` are bare hosts that a browser would take for relative
 * paths, `INTERNAL_LINK` holds paths within a site, with separate ones for mobile and desktop, and
 * `EMERGENCY_HELP_NUM` is a number without a scheme for calls.
 */
export const links = {
  YOUTUBE_URL: 'www.youtube.com',
  YOUTUBE_IFRAME_URL: 'https://www.youtube.com/iframe_api',
  IFRAME_ID: 'youtube-iframe-api',
  PLAYER_VIMEO_URL: 'player.vimeo.com',
  VIDEO_ID: 'video-player',
  LEGAL: { PRIVACY: 'https://www.orvia.example/privacy/', TERMS: 'https://www.orvia.example/terms/' },
  SOCIAL_SITES: {
    ORVIA: 'https://www.orvia.example/',
    FACEBOOK: 'https://facebook.example/orvia',
    INSTAGRAM: 'https://instagram.example/orvia',
    TWITTER: 'https://twitter.example/orvia',
  },
  WEB_PORTAL_URL: 'https://app.orvia.example/',
  DIRECT_PATH_LINK: 'https://directpath.example/',
  LAB_TEST_ONLINE_URL: 'https://labtestsonline.org/',
  LIFEWORKS: {
    ANDROID_URL: 'https://lifeworks.example/android/',
    IOS_URL: 'https://lifeworks.example/ios/',
    PACKAGE: 'example.lifeworks.app',
    URLSCHEME: 'lifeworks://',
  },
  INTERNAL_LINK: {
    MOBILE: { PRICE_COMPARE: '/price-compare/' },
    DESKTOP: { PRICE_COMPARE: '/procedure-price-compare/', KNOWLEDGE_CENTER: '/knowledge_center/' },
  },
  REDIRECT_DOMAINS: { CONNECTION_HUB_INSURANCE: 'connection_hub_insurance' },
  /** Where the results of surveys lead to. */
  HEALTH_ADVICE_LINKS: {
    COVID_RESOURCE_CENTER: 'https://disease-control.example/covid-19/',
    DISINFECTING: 'https://disease-control.example/covid-19/disinfecting-your-home/',
    WHEN_SICK: 'https://disease-control.example/covid-19/when-you-are-sick/',
    STATE_GUIDE: 'https://health-magazine.example/state-covid-19-resources/',
    SOCIAL_SERVICES: 'https://social-services.example/',
  },
  EMERGENCY_HELP_NUM: '911',
}
