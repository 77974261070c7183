/** Outside services that load as a script, not as a package. */
export const OUTSIDE_ADDRESSES = {
  webAnalytics: 'https://www.googletagmanager.com/gtag/js',
  tagManager: 'https://www.googletagmanager.com/gtm.js',
}

declare global {
  interface Window { dataLayer?: unknown[] }
}

/** `dataLayer` is the queue of both scripts. They also handle what was pushed before they loaded. */
export const orders = () => window.dataLayer ??= []

export function addScript(address: string, id: string) {
  const script = document.createElement('script')
  script.async = true
  script.src = `${address}?id=${encodeURIComponent(id)}`
  document.head.append(script)
}
