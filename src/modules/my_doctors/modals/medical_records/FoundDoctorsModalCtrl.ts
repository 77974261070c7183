import { computed, reactive, ref } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ConnectionRemovalReason } from '@/shared/commonUtils/dialogs/connections/openRemoveConnectionModal'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { ResetItem } from '@/shared/swipe_action/resetItem'
import { PORTAL_LISTS } from '../../portals'
import type { Portal, PortalDoctorList } from '../../portals'

interface Inputs { portalDoctors: PortalDoctorList, modalInstance: ModalInstance }

const { THREE: CONNECTED, FOUR: WRONG_CREDENTIALS } = OV_CONSTANTS.PORTAL_REQUEST_STATUSES

/** The portals that were found for the member; each can be connected or swiped away. */
export function FoundDoctorsModalCtrl(
  { commonUtils, doctorsService, mixPanelService }: Services, { portalDoctors, modalInstance }: Inputs,
) {
  const {
    credentials_required_portals: required, practice_pending_credentials: pending, unsupported_portals: unsupported,
    wrong_credentials_portals: wrong,
  } = portalDoctors
  const portalRequiringCredsCount = required.length + wrong.length + pending.length
  if (unsupported.length) doctorsService.markPortalSeen(unsupported.map(({ id }) => id)).catch(() => {})

  const portals = ref(PORTAL_LISTS.flatMap((list) => portalDoctors[list]))
  const loading = ref(false)
  /** The row that was swiped away last. */
  const resetItem: ResetItem = {}

  function connect(portal: Portal, isUpdate = false) {
    const { current, params } = router.globals
    const { affected_member_connections: affectedConnections, name } = portal
    mixPanelService.trackEvent(
      'Get Medical Records - Connect (Dashboard Modal)', { affectedMemberConnections: affectedConnections, name })
    void commonUtils.goToState(isUpdate ? 'provide_portal_credential' : 'mrc_walkthrough', {
      portalRequiringCredsCount, affectedConnections, portalName: name, isFacility: false,
      connectionList: params.connectionList, allAffectedConnections: params.allAffectedConnections,
      isMoreConnections: portalRequiringCredsCount > 1,
      isProviderCredentialsFlow: 'unknown_organization' in portal || undefined,
    }, current.name, params)
    modalInstance.dismiss()
  }

  async function remove(portal: Portal) {
    try {
      const reason = await commonUtils.openRemoveConnectionModal().result
      loading.value = true
      await dismissConnections(portal, reason)
      portals.value = portals.value.filter(({ id }) => id !== portal.id)
      if (!portals.value.length) modalInstance.close()
    } catch {
      resetItem.reset?.()
    }
    loading.value = false
  }

  const dismissConnections = (portal: Portal, { reasonId, other }: ConnectionRemovalReason) =>
    doctorsService.dismissPortalCredentials({
      member_connection_ids: portal.affected_member_connections, reason_id: reasonId, ...other && { other },
    })

  return reactive({
    changed: computed(() => portals.value.filter(({ request_status: status }) => status === WRONG_CREDENTIALS)),
    found: computed(() => portals.value.filter(
      ({ request_status: status }) => status !== WRONG_CREDENTIALS && status !== CONNECTED)),
    needsCredentials: required.length + wrong.length > 0,
    loading,
    resetItem,
    connect,
    remove,
    cancel: () => modalInstance.dismiss(),
  })
}
export type FoundDoctorsModalCtrl = ReturnType<typeof FoundDoctorsModalCtrl>
