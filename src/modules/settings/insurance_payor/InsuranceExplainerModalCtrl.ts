import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent } from '@/shared/user_interaction/explainerContent'

interface Inputs { insurances: unknown[], clientName?: string, modalInstance: ModalInstance }

/** Introduces the insurance plans. Closes if the member wants to connect one, otherwise is dismissed. */
export function InsuranceExplainerModalCtrl(_: Services, { clientName, insurances, modalInstance }: Inputs) {
  const dismiss = () => modalInstance.dismiss()
  const button = (text: string, onClick: () => void) => ({ text: translate(text), mixpanelText: text, onClick })

  function wording(): [heading: string, ...paragraphs: string[]] {
    if (!insurances.length) {
      return ['Connect Your Insurance',
        translate('This allows you to view your claims, progress on deductibles and out-of-pocket expenses, plan documents, and more. All in one handy spot.'),
        translate('The process is easy. Just get your log-in credentials for your insurance portal ready. We’re always here to help if needed.')]
    }
    if (THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.CLIENT_SLUGS.PENDRA) {
      return ['Access Your Sharing Details',
        translate('You’re ready to view your medical needs, contributions, documents, and more. All in one handy spot.')]
    }
    return ['Let’s Make Insurance Easier',
      translate('Since your app is provided by [[companyName]], your insurance details have already been added to your account.', { companyName: clientName || THEME_CONSTANTS.CLIENT_NAME }),
      translate('You’re ready to view your claims, progress on deductibles and out-of-pocket expenses, plan documents, and more. All in one handy spot.')]
  }
  function buttons() {
    if (insurances.length) return { dismissButton: button('Go Explore', dismiss) }
    return mayChange('claims')
      ? { closeButton: button('Let’s Connect', () => modalInstance.close()), dismissButton: button('Close', dismiss) }
      : { dismissButton: button('Let\'s Get Started', dismiss) }
  }

  const [heading, ...paragraphs] = wording()
  const content: ExplainerContent<{ paragraphs: string[] }> = {
    heading: { text: translate(heading), mixpanelText: heading, image: OV_CONSTANTS.images.insurance },
    body: { paragraphs }, ...buttons(), onCrossClick: dismiss,
  }
  return { content }
}
