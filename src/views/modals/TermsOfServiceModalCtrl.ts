/*
 * Loads the chosen legal documents into a dialog, where they can be printed or shared by e-mail.
 * The flags in `documents` decide which templates load and which words go with them, and the
 * overrides replace single words. The dialogs share `languageBelow`, because following a language
 * link replaces one dialog with another: the first one stores the language, and the last one to
 * close gives it back and clears it.
 */
import { getCurrentScope, reactive } from 'vue'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { loadScreen } from '@/core/screens'
import { getCurrentOrProposedLanguage, translate, useLanguage } from '@/core/texts/texts'
import type { LegalDocuments } from '@/shared/commonUtils/dialogs/documents/showTermsAndConditions'

const { EMAIL_CONTENT_KEYS, templateUrls } = OV_CONSTANTS
/** Language of the page below, which the dialog restores when it closes. */
let languageBelow: string | undefined

/** The dialog's title, and the texts and the document for sending by e-mail. */
function wordsFor(documents: LegalDocuments) {
  // Privacy or cookies alone get their own words. Any other choice starts from the words of the
  // terms.
  const { showTermsOfService: terms, showPrivacyPolicy: privacy, showCookies: cookies } = documents
  const { TERMS_OF_SERVICE, PRIVACY_POLICY } = EMAIL_CONTENT_KEYS
  const termsWords = {
    title: 'Terms of Service', emailTitle: 'Share the Terms of Service', contentKey: TERMS_OF_SERVICE,
    successMsg: 'Terms of Service has been shared successfully.',
  }
  if (privacy && !terms && !cookies) return {
    title: 'Privacy Policy', emailTitle: 'Share Privacy Policy', contentKey: PRIVACY_POLICY,
    successMsg: 'Privacy Policy has been shared successfully.',
  }
  if (cookies && !terms && !privacy) return {
    title: 'Cookies Policy', emailTitle: 'Share Cookies Policy', contentKey: TERMS_OF_SERVICE,
    successMsg: 'Cookies Policy has been shared successfully.',
  }
  // With terms and privacy together, only the title differs from that of the terms alone. The
  // e-mail texts and the content key stay the same.
  return terms && !privacy && !cookies ? termsWords : { ...termsWords, title: 'Terms of Service & Privacy Policy' }
}

interface Inputs { documents: LegalDocuments, modalInstance: ModalInstance }

export function TermsOfServiceModalCtrl(services: Services, { documents, modalInstance }: Inputs) {
  const { appStorage, mixPanelService, modalService, printerService } = services
  const { titleOverride, contentKeyOverride, analyticsParts, mixPanelParentEvent, scrollToId } = documents
  const words = wordsFor(documents)
  // Only the first dialog in a row sets this. If the page is in "en" and a link opens the dialog
  // again in "en-term", the stored value is still "en".
  languageBelow ??= getCurrentOrProposedLanguage()

  const track = (action: string) => {
    if (analyticsParts) mixPanelService.trackEvent([...analyticsParts, action].join(' - '))
  }

  function close(label?: string) {
    if (label) track(`Clicked ${label}`)
    modalInstance.dismiss()
  }

  // Run the documents' controllers in the dialog's scope, so that they end with the dialog.
  const scope = getCurrentScope()!
  // The documents load side by side but keep the order terms, privacy, cookies. If one fails, the
  // whole load fails.
  async function loadDocuments() {
    const loaded = await Promise.all(Object.entries({
      [templateUrls.termsOfServiceContent]: documents.showTermsOfService,
      [templateUrls.privacyPolicyContent]: documents.showPrivacyPolicy,
      [templateUrls.cookiesPolicyContent]: documents.showCookies,
    }).filter(([, isShown]) => isShown).map(([path]) => loadScreen(path, 'legalDocCtrl')))

    // `documents` is spread last, so a field of the same name there wins over these defaults.
    // Through `close` a document can end the dialog itself.
    const settings = { params: { scrollToTarget: scrollToId }, isInModal: true, close, ...documents }
    // After the `await` the dialog's scope is no longer the active one, so each controller has to
    // be run in it explicitly. A document without a controller gets an empty view model.
    return loaded.map(({ template, controller }) => ({
      template, vm: scope.run(() => controller?.(services, settings as never)) ?? {},
    }))
  }

  const vm = reactive({
    title: translate(titleOverride || words.title),
    shown: loading(loadDocuments),

    print() {
      track('Clicked Print')
      // Only the dialog's text has this class: the page below may show documents, too.
      printerService.printHtmlContent(document.querySelector('.legal-documents__text')!.innerHTML)
    },
    // Called without an argument, this reports the parent event that the dialog was opened with.
    email(mixPanelEventParent = mixPanelParentEvent) {
      track('Clicked Email')
      modalService.open({
        templateUrl: templateUrls.shareViaEmail, controller: 'ShareViaEmailModalCtrl', windowClass: 'rounded-0 animate-bottom',
        resolve: {
          defaultEmail: appStorage.get<{ email?: string }>('user_info')?.email ?? '',
          contentKey: contentKeyOverride || words.contentKey,
          authToken: appStorage.get('auth_token', ''),
          title: translate(words.emailTitle),
          successMsg: translate(words.successMsg),
          mixPanelEventParent,
        },
      })
    },
    close,
  })

  // "Back" closes the dialog and leaves the page below as it is.
  backBySteps(() => false, close, modalInstance)
  // A link to another language opens the dialog anew. Only the last one to close restores the page's language.
  modalInstance.result.catch(() => {
    // This handler runs after the dismissal, when a dialog opened in its place is already on the
    // stack. In that case the language and the stored value are left to that dialog.
    const open = modalService.stack.map(({ options }) => options.templateUrl)
    if (open.includes(templateUrls.termsOfServicesModal)) return
    // Clearing the value right after this lets the next dialog store the language of its own page.
    // A failed switch is ignored, as the dialog is gone by then.
    useLanguage(languageBelow!).catch(() => {})
    languageBelow = undefined
  })
  return vm
}
export type TermsOfServiceModalCtrl = ReturnType<typeof TermsOfServiceModalCtrl>
