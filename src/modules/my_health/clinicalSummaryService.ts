import { Orvia } from '@/core/orvia'

export class ClinicalSummaryService {
  /** The summary says that sensitive entries are hidden. */
  isSensitiveDataHidden = false
  setSensitiveDataHiddenBannerFlag(isHidden: boolean) { this.isSensitiveDataHidden = isHidden }
}

declare module '@/core/orvia' {
  interface Services { clinicalSummaryService: ClinicalSummaryService }
}
Orvia.service('clinicalSummaryService', () => new ClinicalSummaryService())
