import { removeAddressKeys } from '@/core/modal/removeAddressKeys'
import { Orvia } from '@/core/orvia'

/** Reports the `referrer` in the page's address, then removes it there. */
export function checkForReferrer(stateUrl: string, pageName?: string, sectionName?: string): void {
  if (!stateUrl.includes('referrer')) return
  const referrer = new URLSearchParams(location.hash.split(/\?(.*)/s)[1]).get('referrer')
  removeAddressKeys(['referrer'])
  if (!referrer) return
  Orvia.services.mixPanelService.trackEvent('Opened Page', { initial_referrer: referrer }, true, pageName, sectionName)
}
