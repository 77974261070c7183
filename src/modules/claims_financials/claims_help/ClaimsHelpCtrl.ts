import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'

export function ClaimsHelpCtrl({ commonUtils }: Services, { params }: ScreenInputs) {
  return {
    pageTitle: commonUtils.getTranslatedTitle('claims_help'),
    goBack: () => commonUtils.goBackToState(params.params, 'claims_financials', {}),
  }
}
export type ClaimsHelpCtrl = ReturnType<typeof ClaimsHelpCtrl>
