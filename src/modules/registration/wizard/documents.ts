import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'

/** Address of a legal document. Phones open it in their browser, which needs the web portal's address. */
export function documentAddress(state: 'terms_conditions' | 'privacy_policy'): string {
  const address = router.stateService.href(state)!
  const { commonUtils, deviceService } = Orvia.services
  return deviceService.isMobileApp ? commonUtils.prepareWebappSiteURL(address) : address
}
