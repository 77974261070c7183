/*
 * Builds the content of the dialog that introduces the health summary: a heading, an introduction
 * that depends on whether records exist, three fixed cards and the ways to close it. The caller
 * passes in `hasData` and the client's name, and nothing is requested here.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent, ExplainerPoint } from '@/shared/user_interaction/explainerContent'

interface Inputs { hasData: boolean, clientName?: string, modalInstance: ModalInstance }
/**
 * `&` binds tighter than `|`, so only cards carry the fields of `ExplainerPoint`, while a text
 * item has just its text.
 */
type Item = { type: 'text', text: string } | { type: 'detailCard' } & ExplainerPoint

export function ClinicalSummaryExplainerModalCtrl(_: Services, { clientName, hasData, modalInstance }: Inputs) {
  const { APP_PORTAL } = THEME_CONSTANTS
  const { images } = OV_CONSTANTS
  // With records there are two paragraphs, the second worded by portal; without records there is
  // one. `clientName` is used only in the first case and may be undefined, since the summary page
  // opens the dialog even when the settings couldn't be read.
  const intro = hasData ? [
    translate('As a convenience, we’ve already loaded some of your historical information thanks to your connection with [[client]].', { client: clientName }),
    translate(APP_PORTAL === OV_CONSTANTS.THEME_NAME.ORVIA
      ? 'Once you completely connect your medical records, your Health Summary will include:' : 'Your Health Summary includes:'),
  ] : [translate('Once you connect medical records to your app, you’ll see:')]

  const content: ExplainerContent<Item[]> = {
    heading: {
      text: translate('Health Summary'), mixpanelText: 'Health Summary', image: images.explainerModals.clinicalSummary,
    },
    body: [
      ...intro.map((text): Item => ({ type: 'text', text })),
      {
        type: 'detailCard', image: images.heartWithHands, title: translate('Your care needs.'),
        text: translate('We’ll let you know when you’re due for things like doctor visits and health recommendations. You’ll earn points for every care need you complete.'),
      },
      {
        type: 'detailCard', image: images.personalizedHealthcare, title: translate('An overview of your health.'),
        text: translate('You’ll be able to view past diagnoses, medicines, procedures, and more.'),
      },
      {
        type: 'detailCard', image: images.share, title: translate('A way to share your records.'),
        text: translate('It’s easy to share some or all of your health record with people such as a family or members of your healthcare team.'),
      },
    ],
    closeButton: { text: translate('Let’s Go'), mixpanelText: 'Let’s Go', onClick: () => modalInstance.close() },
    // The cross dismisses the dialog, whereas the button closes it, so the modal instance can tell
    // the two apart.
    onCrossClick: () => modalInstance.dismiss(),
  }
  return { content }
}
