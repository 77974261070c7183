/*
 * Reads the insurer's answer from the address hash and lets insurancePayorsService turn it into
 * the parameters of the records transfer. With parameters the member is led on to that screen. An
 * error, or a token that yields no parameters, leaves a message on this one.
 */
import { reactive } from 'vue'
import { leadOn } from '@/core/leadOn'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { answerBehindHash } from '@/shared/commonUtils/navigation/queryString'
import type { InsurerReturn } from './MedicalRecordTransferCtrl'

/** The demonstration insurer answers with a token in place of a code. */
export function QuenbyReturnCtrl({ insurancePayorsService }: Services): InsurerReturn {
  const answer = answerBehindHash(location.href)
  Orvia.rootScope.pageTitle = translate('Records Transfer')
  const vm: InsurerReturn = reactive({ error: undefined, goToDashboard: () => void leadOn('dashboard') })

  const params = insurancePayorsService.takeQuenbyToken(answer)
  if (answer.error || (answer.access_token && !params)) {
    vm.error = translateMarkup('An error occured while establishing the connection. Please contact us at [[email]] in case the problem persists.')
  }
  // No token stays in the address or the history.
  if (answer.access_token) history.replaceState(history.state, '', location.href.replace(/#[^#]*$/, ''))
  // Comes last because replaceState rewrites whatever address is current. An address like
  // `/#/a#access_token=t` is already cut back to `/#/a` here.
  if (params) void leadOn('records_transfer', params)
  return vm
}
