/*
 * Lists the portals found for a member, leaving out the connected ones, and lets each be connected
 * or removed. One array of rows feeds two computed groups, so replacing that array after a removal
 * updates both. The dialog closes by itself once no row is left, and is dismissed when the member
 * goes on to connect a portal.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { sendQuietly } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { portalRows } from '@/shared/records/portals'
import type { Portal, PortalDoctorList, PortalRow } from '@/shared/records/portals'
import type { ResetItem } from '@/shared/swipe_action/resetItem'
import { removingConnections } from '../../removeConnections'

interface Inputs { portalDoctors: PortalDoctorList, modalInstance: ModalInstance }

const { THREE: CONNECTED, FOUR: WRONG_CREDENTIALS } = OV_CONSTANTS.PORTAL_REQUEST_STATUSES

/** The portals that were found for the member; each can be connected or swiped away. */
export function FoundDoctorsModalCtrl(
  { doctorsService, mixPanelService }: Services, { portalDoctors, modalInstance }: Inputs,
) {
  const {
    credentials_required_portals: required, practice_pending_credentials: pending, unsupported_portals: unsupported,
    wrong_credentials_portals: wrong,
  } = portalDoctors
  // Counted once from the lists as given, so removing rows doesn't lower it. It includes pending
  // portals, which `needsCredentials` leaves out: one required and one pending make 2, and
  // `isMoreConnections` is then true.
  const portalRequiringCredsCount = required.length + wrong.length + pending.length
  // Unsupported portals count as seen as soon as the dialog opens. The call is quiet, so its
  // outcome doesn't hold up the list.
  if (unsupported.length) sendQuietly(doctorsService.markPortalSeen(unsupported.map(({ id }) => id)))

  const vm = reactive({
    rows: portalRows(portalDoctors).filter(({ portal }) => portal.request_status !== CONNECTED),
    changed: computed((): PortalRow[] => vm.rows.filter(({ portal }) => portal.request_status === WRONG_CREDENTIALS)),
    found: computed((): PortalRow[] => vm.rows.filter(({ portal }) => portal.request_status !== WRONG_CREDENTIALS)),
    needsCredentials: required.length + wrong.length > 0,
    removing: removingConnections(
      () => translateMarkup('An error occurred while removing the connection(s). Please contact us at [[email]].')),
    /** Brings back swiped rows that stay after all. */
    resetItem: {} as ResetItem,
    connect, remove, cancel: () => modalInstance.dismiss(),
  })

  function connect(portal: Portal, isUpdate = false) {
    const { params } = router.globals
    const { affected_member_connections: affectedConnections, name } = portal
    mixPanelService.trackEvent(
      'Get Medical Records - Connect (Dashboard Modal)', { affectedMemberConnections: affectedConnections, name })
    // With `isUpdate` the member goes straight to the credentials, otherwise through the
    // walkthrough first. `isProviderCredentialsFlow` is true or undefined, never false.
    void openPage(isUpdate ? 'provide_portal_credential' : 'mrc_walkthrough', {
      affectedConnections, portalName: name, isFacility: false,
      connectionList: params.connectionList, allAffectedConnections: params.allAffectedConnections,
      isMoreConnections: portalRequiringCredsCount > 1,
      isProviderCredentialsFlow: 'unknown_organization' in portal || undefined,
    })
    modalInstance.dismiss()
  }

  async function remove({ key, portal }: PortalRow) {
    // Remember the swiped row before waiting, because another one may be swiped before the answer
    // comes.
    const { currentItem } = vm.resetItem
    await vm.removing.remove(portal.affected_member_connections, () => {
      // Compared by key, and against the rows of this moment, so that removals which overlap don't
      // bring each other's rows back.
      vm.rows = vm.rows.filter((row) => row.key !== key)
      if (!vm.rows.length) modalInstance.close()
    })
    vm.resetItem.reset?.(currentItem)
  }
  return vm
}
export type FoundDoctorsModalCtrl = ReturnType<typeof FoundDoctorsModalCtrl>
