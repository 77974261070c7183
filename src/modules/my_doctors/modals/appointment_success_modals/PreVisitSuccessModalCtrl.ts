import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { nextSteps } from './nextSteps'

/** A guest has filled in the form before the visit. */
export function PreVisitSuccessModalCtrl({ mixPanelService }: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const { account, menu } = nextSteps(modalInstance)
  return {
    steps: [account, menu],
    track: (event: string) =>
      mixPanelService.trackEvent(event, undefined, false, 'Find Care', 'Search Results or Care Provider Profile - Pre-visit form - Success'),
  }
}
export type PreVisitSuccessModalCtrl = ReturnType<typeof PreVisitSuccessModalCtrl>
