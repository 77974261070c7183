import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { goBack } from './connect'
import type { BackRecord } from './connect'
import { createMyChartMixPanelEvent } from './myChartEvent'
import { portalNames } from './portalNames'

const { CONNECT_MYCHART_MODAL_TEXT: REASONS } = OV_CONSTANTS
const LOG_IN = 'Please log into [[portal]] using your own login credentials. You’ll be prompted by [[portal]] to select the patient you’d like to access. You should pick [[memberName]] from the list'

/** Why the portal is needed, for members themselves and for those who act for another. */
const texts: Record<string, { own: string, other: string[] }> = {
  [REASONS.GET_MEDICAL_RECORD]: {
    own: 'To access your medical records from this provider, please connect to your [[myChartOrgNameLong]] account. It’s a big step towards getting a single view into your health data!',
    other: [
      'To access [[firstName]]\'s medical records from this provider, you’ll need to go through the [[portal]] linking process one more time.',
      `${LOG_IN}. This is a big step towards getting a single view into [[firstName]]'s health data!`,
    ],
  },
  [REASONS.OPEN_DATATILE]: {
    own: 'To access this feature, please connect to your [[myChartOrgNameLong]] account.',
    other: [
      'To access this feature for [[firstName]], you’ll need to go through the MyChart linking process one more time.',
      `${LOG_IN}!`,
    ],
  },
  any: {
    own: 'This will allow you to access your medical records, schedule appointments, message your providers, pay bills, and more!',
    other: [
      'You’ve already linked your own [[appName]] account to your [[myChartOrgNameLong]] account. In order to view clinical data for [[firstName]], you’ll need to go through the MyChart linking process one more time.',
      `${LOG_IN}!`,
    ],
  },
}

/**
 * Returns the texts. For helpers they say whom to pick at the portal:
 * otherwise the helper's own records would end up in the member's account.
 */
export function wordsFor(reason: string, names: { myChartOrgNameLong: string }, portal = 'MyChart'): string[] {
  const user = Orvia.services.appStorage.get<UserInfo>('user_info')
  const { own, other } = texts[reason] ?? texts.any!
  return (user?.is_original_user ? [own] : other).map((text) => translate(text, {
    ...names, portal, firstName: user?.first_name, memberName: [user?.first_name, user?.last_name].filter(Boolean).join(' '),
    appName: Orvia.rootScope.parentCompanyName,
  }))
}

/** Offers to connect the client's patient portal, unless a helper may not change providers. Settles when the dialog closes. */
export async function openConnectMychartModal(back?: BackRecord, request?: string, reason = 'any'): Promise<void> {
  if (!mayChange('doctors')) return
  const { dynamicSettingsService, kinfoldService, modalService } = Orvia.services
  const [names] = await Promise.all([portalNames(), dynamicSettingsService.memberDynamicSettings()])
  await modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.connectMyChart, controller: 'ConnectMyChartCtrl',
    resolve: {
      back, request, names, paragraphs: wordsFor(reason, names),
      offersNoAccount: kinfoldService.isOriginalUser() && names.offersNoAccount,
    },
  }).result.catch((reason) => {
    if (reason === 'backdrop click') void createMyChartMixPanelEvent('Clicked Backdrop')
    // Without a reason the dialog closed because the session has ended, so don't go back.
    if (reason) goBack(back)
  })
}
