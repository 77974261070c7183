import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'

/** Members return here from a connection hub, and go on to the page for what was connected. */
export function thirdPartyRequestProcessCtrl({ commonUtils }: Services, { params }: ScreenInputs) {
  Orvia.rootScope.pageTitle = translate('Claims')
  const { app_type, domain, payor, status_code } = params
  if (domain === OV_CONSTANTS.REDIRECT_DOMAINS.CONNECTION_HUB_INSURANCE) void leadOn('coffee_page', { app_type, domain, payor, status_code })
  else {
    commonUtils.captureException('No domain param recieved', { ...params })
    void leadOn('dashboard')
  }
}
