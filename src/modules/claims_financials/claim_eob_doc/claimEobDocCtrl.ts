import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { inTab } from '@/core/storage/stored'
import { claimOf } from './eobDocShareCtrl'

/** Addresses of the opened documents by claim, for a reload. */
const opened = inTab<Record<string, string>>('claimBenefitPdfUrl')

/** The insurer's explanation of what was paid for one claim. */
export function claimEobDocCtrl({ claimsFinancialsService, modalService }: Services, { params }: ScreenInputs) {
  const claimID = String(params.claimID)
  if (params.pdfUrl) opened.set({ ...opened.get(), [claimID]: params.pdfUrl as string })
  const mayDownload = mayChange('claims')
  const isClaimNumber = params.isClaimNumber === true
  const address = loading(async () => opened.get()?.[claimID] ?? findAddress())
  /** Looks up the document's address, which a bookmark or a new tab lacks. This works only with ids, not with claim numbers. */
  async function findAddress() {
    const { claim } = claimOf({ claimID, isClaimNumber })
    if (typeof claim === 'string') return
    const { results } = await claimsFinancialsService.getClaimsDetail({ claim_ids: [claim] })
    return results.find(({ id }) => isSameId(id, claim))?.eob_doc
  }

  return {
    address, mayDownload, mayShare: mayDownload && String(params.isClaimOwner) === 'true',
    share() {
      modalService.open({
        templateUrl: OV_CONSTANTS.templateUrls.eobDocShare, controller: 'eobDocShareCtrl', keyboard: false, backdrop: 'static',
        resolve: { claimID, docName: nameOf(address.data!), isClaimNumber },
      })
    },
    goBack: () => { void leadBack('claim_detail') },
  }
}
export type claimEobDocCtrl = ReturnType<typeof claimEobDocCtrl>

const nameOf = (address: string) => address.split('.pdf')[0]!.split('/').at(-1)!
