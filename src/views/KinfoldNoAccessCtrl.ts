import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'

/** An account, or a part of it, that does not open. */
export interface ClosedAccount {
  ajaxLoading?: boolean
  /** Why, when it is not the rights. */
  kinfoldSwitchError?: string
  goBack(): void
}

export const KinfoldNoAccessCtrl = (_: Services): ClosedAccount => ({
  goBack: () => { void leadBack('dashboard') },
})
