/*
 * Tells the member that a portal can't be connected and offers a chat instead. Building the notice
 * already marks the portal as seen, whichever button is pressed later.
 */
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sendQuietly } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import type { PortalDoctorList } from '@/shared/records/portals'
import type { PortalNotice } from './portalNotice'

export function unsupportedPortalModalCtrl(
  { doctorsService, loginFactory }: Services,
  { portalDoctors, modalInstance }: { portalDoctors: PortalDoctorList, modalInstance: ModalInstance },
): PortalNotice {
  // The list must hold at least one unsupported portal. Just the first is named and marked as
  // seen.
  const portal = portalDoctors.unsupported_portals[0]!
  sendQuietly(doctorsService.markPortalSeen([portal.id]))
  // The text names the first physician, else the first practice, else the portal; empty names are
  // skipped, too.
  return {
    heading: translate('Oh No!'),
    subheading: translate('This portal is not connected.'),
    text: [
      translate('At this time we are not able to connect to [[doctor_name]]',
        { doctor_name: portal.physician_names[0] || portal.practice_names[0] || portal.name }),
      translate("We add new portals on a regular basis and we'll alert you when you can connect to your doctor "
        + 'in the future.'),
    ],
    confirmText: translate('Ok Thanks'),
    confirm: () => modalInstance.close(),
    closeText: translate('Chat with [[client]] agent'),
    // The dialog goes before the chat opens.
    close() {
      modalInstance.dismiss()
      loginFactory.liveChat()
    },
  }
}
