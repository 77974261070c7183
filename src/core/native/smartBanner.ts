/*
 * Decides whether a phone's browser is offered the app: its user agent must match a store that has
 * a link, and the banner mustn't have been closed lately.
 */
import { THEME_CONSTANTS } from '../edition'
import { inBrowser } from '../storage/stored'

const closedAt = inBrowser<number>('smart_banner_closed_at', 'device')
const STAYS_CLOSED = 172_800_000

/** The store in which this phone's browser finds the app. */
export function appStore(): { name: string, link: string } | undefined {
  const { appStoreLink, playStoreLink } = THEME_CONSTANTS.THEME_URLS
  if (/Android/.test(navigator.userAgent)) return { name: 'Google Play', link: playStoreLink }
  if (/iPhone|iPad|iPod/.test(navigator.userAgent)) return { name: 'App Store', link: appStoreLink }
}

export const rememberClosing = () => closedAt.set(Date.now())
/**
 * Without a stored closing, 0 stands in, so the difference far exceeds the 172,800,000 ms (48
 * hours) and the banner may show.
 */
const wasClosedLately = () => Date.now() - (closedAt.get() ?? 0) < STAYS_CLOSED

export const isBannerWanted = () => !!appStore()?.link && !wasClosedLately()
