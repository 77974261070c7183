import { inBrowser } from '../storage/stored'

/** The route of the link that opened the app. Stored for the device, as the session may end at that moment. */
const appLink = inBrowser<string>('app_link', 'device')

/** Opens the route that a link of the app's own scheme names: "orvia://labs/" is "#/labs/". */
export function handleOpenURL(url: string) {
  const [, route] = /^(?!https?:)[^/]+:\/(\/.*)/i.exec(url) ?? []
  if (!route) return
  appLink.set(route)
  setTimeout(appLinkRedirect, 500)
}

function appLinkRedirect() {
  const route = appLink.get()
  if (!route) return
  appLink.remove()
  location.hash = route
}

/** `index.html` keeps the link that launched the app in `openedUrl` until this runs. */
export function openAppLinks() {
  const launchedBy = window.openedUrl
  window.handleOpenURL = handleOpenURL
  if (launchedBy) handleOpenURL(launchedBy)
}

declare global {
  interface Window {
    /** The shell calls it with each link that opens the app. */
    handleOpenURL(url: string): void
    openedUrl?: string
  }
}
