/*
 * Returns a dialog's content at once with an empty heading and no paragraphs, and fills both in
 * when the term for Kinfold arrives. The dismiss button and the cross share one handler, while the
 * close button opens the learn-more dialog first.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { termOfKinfold } from '@/shared/behaviours/addKinfoldTerm'
import type { ExplainerContent } from '@/shared/user_interaction/explainerContent'

export function KinfoldExplainerModalCtrl({ kinfoldService }: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const dismiss = () => modalInstance.dismiss()
  const content: ExplainerContent<{ paragraphs: string[] }> = reactive({
    heading: { image: OV_CONSTANTS.images.kinfold, text: '', mixpanelText: '' },
    body: { paragraphs: [] },
    closeButton: {
      text: translate('Learn More'), mixpanelText: 'Learn More',
      onClick() {
        kinfoldService.showLearnMoreModal()
        dismiss()
      },
    },
    dismissButton: { text: translate('Close'), mixpanelText: 'Close', onClick: dismiss },
    onCrossClick: dismiss,
  })
  // Nothing waits for this promise. `content` is reactive, so text set after the return still
  // reaches a dialog that is already showing.
  void termOfKinfold().then((kinfoldTerm) => {
    Object.assign(content.heading, { text: kinfoldTerm, mixpanelText: kinfoldTerm })
    content.body.paragraphs = [
      translate('Your [[kinfoldTerm]] is your support team of family, friends, and caregivers.', { kinfoldTerm })]
  })
  return { content }
}
