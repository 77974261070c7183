/*
 * Gives the claims help page its translated title and a way back to the claims financials.
 */
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'

export function ClaimsHelpCtrl({ commonUtils }: Services) {
  return {
    pageTitle: commonUtils.getTranslatedTitle('claims_help'),
    goBack: () => leadBack('claims_financials'),
  }
}
export type ClaimsHelpCtrl = ReturnType<typeof ClaimsHelpCtrl>
