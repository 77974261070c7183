import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { answerBehindHash } from '@/shared/commonUtils/navigation/queryString'
import type { InsurerReturn } from './MedicalRecordTransferCtrl'

/** The demonstration insurer answers with a token in place of a code. */
export function QuenbyReturnCtrl({ insurancePayorsService }: Services): InsurerReturn {
  const { access_token, error, state } = answerBehindHash(location.href)
  Orvia.rootScope.pageTitle = translate('Records Transfer')
  const vm: InsurerReturn = reactive({ error: undefined, goToDashboard: () => void leadOn('dashboard') })

  const isOwn = !!access_token && insurancePayorsService.endQuenbySignIn(state)
  if (error || (access_token && !isOwn)) {
    vm.error = translateMarkup('An error occured while establishing the connection. Please contact us at [[email]] in case the problem persists.')
  }
  // No token stays in the address or the history.
  if (access_token) history.replaceState(history.state, '', location.href.replace(/#[^#]*$/, ''))
  if (isOwn) void leadOn('records_transfer', { code: access_token, state: JSON.stringify({ payor_slug: OV_CONSTANTS.QUENBY_PAYOR_SLUG }) })
  return vm
}
