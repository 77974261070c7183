import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { inTab } from '@/core/storage/stored'

/** By claim: members read several, and a reload finds that of each. */
const opened = inTab<Record<string, string>>('claimBenefitPdfUrl')

/** The insurer's explanation of what was paid for one claim. */
export function claimEobDocCtrl({ modalService }: Services, { params }: ScreenInputs) {
  const claimID = String(params.claimID)
  if (params.pdfUrl) opened.set({ ...opened.get(), [claimID]: params.pdfUrl as string })
  const pdfUrl = opened.get()?.[claimID]
  const mayDownload = mayChange('claims')

  return {
    pdfUrl, mayDownload, mayShare: mayDownload && String(params.isClaimOwner) === 'true',
    share() {
      modalService.open({
        templateUrl: OV_CONSTANTS.templateUrls.eobDocShare, controller: 'eobDocShareCtrl', keyboard: false, backdrop: 'static',
        resolve: { claimID, docName: nameOf(pdfUrl!), isClaimNumber: params.isClaimNumber === true },
      })
    },
    goBack: () => { void leadBack('claim_detail') },
  }
}
export type claimEobDocCtrl = ReturnType<typeof claimEobDocCtrl>

/** The file's own name, without its ending. */
const nameOf = (address: string) => address.split('.pdf')[0]!.split('/').at(-1)!
