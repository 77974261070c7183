/** The services that come as a script or a plain address, not as a package. */
export const OUTSIDE_ADDRESSES = {
  webAnalytics: 'https://www.googletagmanager.com/gtag/js',
  tagManager: 'https://www.googletagmanager.com/gtm.js',
}

declare global {
  interface Window { dataLayer?: unknown[] }
}

/** Both scripts take their orders from one list, also those given before they arrive. */
export const orders = () => window.dataLayer ??= []

export function addScript(address: string, id: string) {
  const script = document.createElement('script')
  script.async = true
  script.src = `${address}?id=${encodeURIComponent(id)}`
  document.head.append(script)
}
