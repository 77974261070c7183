/*
 * Supplies the texts and buttons of a dialog that explains that finding a provider comes before
 * connecting records.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent } from '@/shared/user_interaction/explainerContent'

export function SplitMRCExplainerModalCtrl(_: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  // The texts on screen are translated, while those for tracking stay in English, so that events
  // have the same name in every language.
  const content: ExplainerContent<{ paragraphs: string[] }> = {
    heading: {
      text: translate('Find your provider'), mixpanelText: 'Find your provider', image: OV_CONSTANTS.images.addInsurance,
    },
    body: {
      paragraphs: [translate('The first step in connecting your medical records is to find your provider. You can search by provider name or practice name. Once you\'ve found them, click "get medical records" to begin the connection process')],
    },
    closeButton: {
      text: translate('Search providers'), mixpanelText: 'Search providers', onClick: () => modalInstance.close(),
    },
    // The cross dismisses and the button closes, so the opener can tell whether the member wants
    // to search.
    onCrossClick: () => modalInstance.dismiss(),
  }
  return { content }
}
