/*
 * Serves the window with the terms of the release, from which members print the text or open a
 * second window to mail it. Neither action closes the terms.
 */
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

export function ReleaseTermsCtrl(
  { appStorage, modalService, printerService }: Services, { modalInstance }: { modalInstance: ModalInstance },
) {
  // "Back" closes the terms and keeps the form behind them.
  backBySteps(() => false, modalInstance.dismiss, modalInstance)
  return {
    // Prints the markup as it stands in the page, so the element with this id has to be rendered
    // by then; without it the call throws.
    print: () => { void printerService.printHtmlContent(document.getElementById('mrc-terms-and-policy')!.innerHTML) },
    mail() {
      // The mail window gets its address, token and texts through `resolve`. Without stored user
      // info the address starts out empty.
      modalService.open({
        templateUrl: OV_CONSTANTS.templateUrls.shareViaEmail, controller: 'ShareViaEmailModalCtrl', windowClass: '',
        resolve: {
          defaultEmail: appStorage.get<UserInfo>('user_info')?.email ?? '', authToken: appStorage.get('auth_token', ''),
          contentKey: OV_CONSTANTS.EMAIL_CONTENT_KEYS.MRC_TERMS_OF_SERVICE, title: translate('Share Terms and Conditions'),
          successMsg: translate('Terms and Conditions has been shared successfully.'),
          // With the usual event name, "Close" would count as a declined release.
          mixPanelEventParent: '',
        },
      })
    },
  }
}
export type ReleaseTermsCtrl = ReturnType<typeof ReleaseTermsCtrl>
