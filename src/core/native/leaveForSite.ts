/** Leaves the app for another site. Settles when the browser's Back shows this page again, as it was left. */
export const leaveForSite = (address: string) => new Promise<void>((back) => {
  addEventListener('pageshow', () => back(), { once: true })
  location.assign(address)
})
