import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { nextSteps } from './nextSteps'

/** Shown to guests after the pre-visit form. */
export function PreVisitSuccessModalCtrl({ mixPanelService }: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const { account, menu } = nextSteps(modalInstance)
  return {
    steps: [account, menu],
    track: (event: string) =>
      mixPanelService.trackEvent(event, undefined, false, 'Find Care', 'Search Results or Care Provider Profile - Pre-visit form - Success'),
  }
}
export type PreVisitSuccessModalCtrl = ReturnType<typeof PreVisitSuccessModalCtrl>
