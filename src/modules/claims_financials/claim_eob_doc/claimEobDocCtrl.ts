import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'

/** What the list of claims leaves under `claimBenefitPdfUrl`, so that a reload finds it. */
export interface OpenedBenefits { claimID: number, pdfUrl: string }

/** The insurer's explanation of what was paid for one claim. */
export function claimEobDocCtrl({ appStorage, modalService }: Services, { params }: ScreenInputs) {
  const claimID = String(params.claimID)
  const opened = appStorage.get<OpenedBenefits>('claimBenefitPdfUrl')
  const pdfUrl = (params.pdfUrl as string | null) ?? (opened && String(opened.claimID) === claimID ? opened.pdfUrl : undefined)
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
