/*
 * Builds the notice that sends a member on to enter the credentials of a portal. The same inputs
 * decide both the wording and the page that the main button opens, but separately: a retry changes
 * the words and not the page.
 */
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { PortalToOpen } from '@/shared/commonUtils/dialogs/connections/openCredentialModal'
import type { PortalNotice } from './portalNotice'

function wordsFor({ retry, portalAttached, doctorName: provider_name }: PortalToOpen) {
  // Tested first, so a failed login gets these words even if the portal is attached.
  if (retry) {
    return {
      heading: translate('Uh oh! Login failed for your doctor portal.'),
      text: [translate('Based on the login credentials you entered, we were unable to connect to your doctor portal. '
        + 'Would you like to try entering in your credentials again?')],
      confirmText: translate('Update Login'),
    }
  }
  // This wording promises that just the credentials are missing, which holds only with a portal
  // attached.
  if (portalAttached) {
    return {
      heading: translate('Just one more step to your records!'),
      text: [translate("Good news: we already have a connection with [[provider_name]]'s portal. "
        + 'The last step is simply to enter your portal credentials on the next screen.', { provider_name })],
      confirmText: translate('Get My Records'),
    }
  }
  // Neither a retry nor an attached portal: the words for someone who stopped on the way.
  return {
    heading: translate("Let's pick up where you left off."),
    text: [translate('Ready to take the next step towards accessing your medical records? '
      + "Enter your credentials for your [[provider_name]]'s portal, and we'll take it from there.",
    { provider_name })],
    confirmText: translate('Enter Credentials'),
  }
}

export function startPortalCredentialsModalCtrl(
  _: Services, inputs: PortalToOpen & { modalInstance: ModalInstance },
): PortalNotice {
  const { portalName, providerId, isFacility, isLab, isSinglePortalCredential, portalAttached, modalInstance } = inputs
  return {
    ...wordsFor(inputs),
    confirm() {
      // A single portal leads straight into its walkthrough, where `isProviderCredentialsFlow` is
      // true if no portal is attached yet. Otherwise the member first picks one from the list of
      // portals.
      if (isSinglePortalCredential) {
        void openPage('mrc_walkthrough', { providerId, isFacility, portalName, isProviderCredentialsFlow: !portalAttached }, { waits: true })
      } else void openPage('portal_doctors_list', { providerId, isFacility, isLab }, { waits: true })
      modalInstance.close()
    },
    closeText: translate('Dismiss'),
    close: () => modalInstance.dismiss(),
  }
}
