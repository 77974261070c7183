/*
 * Runs the commitment form dialog in one of two modes. With `showPdf` it fetches the signed form
 * and shows its PDF; otherwise the member fills the signature pad and `done` uploads the drawing.
 * The view works on the reactive `vm`, whose `signature` and `isSigning` also decide what "Back"
 * and leaving the dialog do.
 */
import { reactive } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import { translate } from '@/core/texts/texts'

export interface MembershipAgreement {
  firstName?: string
  lastName?: string
  dateOfBirth?: string
  /**
   * At sign-in this is filled with the answer's `employee_id`, not its `member_id`.
   */
  membershipId?: string
  isPrimary?: boolean
  guidelineUrl?: string
  userEmail: string
  /** Sent along, as the session may not be set up yet. */
  authToken: string
  /** Shows the form that was signed, in place of the one to sign. */
  showPdf: boolean
  /**
   * Put before the names of tracked events: 'Login - ' becomes 'Login - Share Commitment Form - '
   * when the form is shared.
   */
  mixPanelParentEvent: string
}

const { COMMITMENT_FORM_DOCUMENT_TYPE, EMAIL_CONTENT_KEYS, templateUrls } = OV_CONSTANTS

/** The yearly form of a health-sharing organisation. Closes once the signed form is handed in. */
export function MembershipAgreementModalCtrl(
  services: Services, inputs: MembershipAgreement & { modalInstance: ModalInstance },
) {
  const { membershipAgreementService, modalService, printerService, profileService } = services
  const { authToken, mixPanelParentEvent, modalInstance, showPdf, userEmail } = inputs
  const { firstName, lastName, membershipId, isPrimary, guidelineUrl } = inputs
  const vm = reactive({
    showPdf,
    pdfUrl: '',
    form: {
      firstName, lastName, membershipId, isPrimary, guidelineUrl,
      // Empty without a date of birth, where `moment()` would give today.
      dateOfBirth: toDay(inputs.dateOfBirth)?.format('MM/DD/YYYY'),
    },
    isSigning: false,
    signature: '',
    handingIn: sending(() => translate(
      'An error occurred while submitting Membership Commitment Form! Please Try Again or Contact Support.'), { mayRepeat: true }),
    print, email, done,
    close: () => modalInstance.close(),
  })

  async function loadSignedForm() {
    // A failed request becomes null and is treated like an answer without a document: the dialog
    // closes, as there is nothing to show.
    const signed = await membershipAgreementService
      .getDocumentLink({ document_type: COMMITMENT_FORM_DOCUMENT_TYPE }).catch(() => null)
    if (signed?.document) vm.pdfUrl = signed.document
    else modalInstance.close()
  }

  function print() {
    // `pdfUrl` is empty while the form is still to be signed, so the dialog's own markup is
    // printed instead.
    if (vm.pdfUrl) printerService.printNonImageDoc(vm.pdfUrl)
    else void printerService.printHtmlContent(document.getElementById('membership-agreement-modal')!.innerHTML)
  }

  function email() {
    modalService.open({
      templateUrl: templateUrls.shareViaEmail, controller: 'ShareViaEmailModalCtrl', windowClass: 'rounded-0 animate-bottom',
      resolve: {
        defaultEmail: userEmail, contentKey: EMAIL_CONTENT_KEYS.PENDRA_COMMITMENT_FORM, authToken,
        title: translate('Share Commitment Form'),
        successMsg: translate('Commitment Form has been shared successfully.'),
        mixPanelEventParent: `${mixPanelParentEvent}Share Commitment Form - `,
      },
    })
  }

  function done() {
    // The signature is a data address and only the part after the marker is sent:
    // 'data:image/png;base64,iVBO' gives 'iVBO'. An empty pad gives undefined, and nothing is
    // sent.
    const [, signature] = vm.signature.split('base64,')
    if (!signature) return
    // The dialog closes only in the callback that follows the upload. Nothing here clears the
    // drawing after a failure, so it can be handed in again.
    return vm.handingIn.send(() => profileService.createClientDocument(
      { document_type: COMMITMENT_FORM_DOCUMENT_TYPE, signature }, authToken), () => modalInstance.close())
  }

  // Leaving the dialog cancels the sign-in, so "Back" only closes the signature pad.
  backBySteps(() => !vm.isSigning, () => { if (!vm.handingIn.isSending) vm.isSigning = false }, modalInstance)
  askToLeave(() => !!vm.signature, modalInstance)

  if (showPdf) void loadSignedForm()
  return vm
}
export type MembershipAgreementModalCtrl = ReturnType<typeof MembershipAgreementModalCtrl>
