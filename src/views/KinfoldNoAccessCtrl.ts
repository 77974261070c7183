import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'

/** An account, or a part of it, that does not open. */
export interface ClosedAccount {
  ajaxLoading?: boolean
  /** Why, when it is not the rights. */
  kinfoldSwitchError?: string
  goBack(): void
}

export const KinfoldNoAccessCtrl = ({ commonUtils }: Services, { params }: ScreenInputs): ClosedAccount => ({
  goBack: () => { void commonUtils.goBackToState(params.params, 'dashboard') },
})
