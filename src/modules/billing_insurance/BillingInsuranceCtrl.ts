/*
 * Feeds a page on paying bills: it opens payment addresses, shows sample bills in a modal and
 * leads to an article with billing questions. Each of these actions is tracked first, under one
 * common prefix, and then carried out. The article's ids come from the member's settings, which
 * load separately.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { loading } from '@/core/loading/loading'
import { openAddress } from '@/core/native/openAddress'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'

const { templateUrls, VELMONT_BILLING } = OV_CONSTANTS
const { doctor_sample_invoice, hospital_sample_invoice } = THEME_CONSTANTS.THEME_URLS
const HERE = 'billing_insurance'

export interface SampleBill { title: string, picture?: string }
const SAMPLES = {
  physicalBill: { title: 'Sample physician bill', picture: doctor_sample_invoice },
  hospitalBill: { title: 'Sample hospital bill', picture: hospital_sample_invoice },
}

/** Where to pay a bill of the health system, and whom to ask about it. */
export function BillingInsuranceCtrl({ dynamicSettingsService, mixPanelService, modalService }: Services) {
  const track = (action: string) => mixPanelService.trackEvent(`Insurance - Billing - Clicked ${action}`)
  return {
    hasWayBack: !!readWayBack().back,
    /** The article with billing questions. Without it the page shows no link. */
    questions: loading(async () => {
      // A failed settings request counts as having no article, so `questions` resolves to
      // undefined instead of failing.
      const { client_info } = await dynamicSettingsService.memberDynamicSettings().catch(() => ({ client_info: undefined }))
      const { article_id, category_id, section_id } = client_info?.knowledge_centre_settings?.billing_faq_article_ids ?? {}
      // The article can only be opened with all three ids, so one missing id drops the other two
      // as well.
      return article_id && category_id && section_id ? { category_id, section_id, articleId: article_id } : undefined
    }),
    track,
    open(address: keyof typeof VELMONT_BILLING, action: string) {
      track(action)
      openAddress(VELMONT_BILLING[address], '_system')
    },
    openSample(bill: keyof typeof SAMPLES) {
      const { picture, title } = SAMPLES[bill]
      // Tracks the untranslated title, as in "Insurance - Billing - Clicked Sample physician
      // bill", so the event is the same in every language; only the modal gets the translation.
      track(title)
      modalService.open({
        templateUrl: templateUrls.physicianModal, resolve: { title: translate(title), picture },
      })
    },
    openQuestions(article: object) {
      track('View frequently asked questions')
      void openPage('knowledge_center_articles', { ...article })
    },
    goBack: () => { void leadBack(HERE) },
  }
}
export type BillingInsuranceCtrl = ReturnType<typeof BillingInsuranceCtrl>
