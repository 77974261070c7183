import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'

/** What a page shows in place of an account that doesn't open. */
export interface ClosedAccount {
  ajaxLoading?: boolean
  /** Why the account doesn't open. Missing if the member lacks the rights. */
  kinfoldSwitchError?: string
  goBack(): void
}

export const KinfoldNoAccessCtrl = (_: Services): ClosedAccount => ({
  goBack: () => { void leadBack('dashboard') },
})
