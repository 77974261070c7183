import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import type { Markup } from '@/core/texts/markup'
import type { ResetItem } from '@/shared/swipe_action/resetItem'
import { PORTAL_LISTS } from '../portals'
import type { Portal, PortalDoctorList } from '../portals'
import { providerIdOf } from '../recordConnections'
import { failureOf, idsOf, tabFor } from '../recordsFlow'

const { PORTAL_REQUEST_STATUSES: { THREE: CONNECTED } } = OV_CONSTANTS
const NEED_CREDENTIALS = ['credentials_required_portals', 'wrong_credentials_portals', 'practice_pending_credentials'] as const

/** The portals that hold the records of those whom the member has just authorized. */
export function PortalDoctorsCtrl({ commonUtils, doctorsService }: Services, { params }: ScreenInputs) {
  const { allAffectedConnections, connectionList, goodNews, newConnectionsCount, providerId } = params
  const isFacility = !!params.isFacility
  const newest = latest()

  const vm = reactive({
    found: loading(load),
    portals: computed((): Portal[] => vm.found.data
      ? PORTAL_LISTS.flatMap((list) => vm.found.data![list]).filter(({ request_status }) => request_status !== CONNECTED) : []),
    apiError: undefined as Markup | undefined,
    /** The row that was swiped away last. */
    resetItem: {} as ResetItem,
    connect, remove, goBack,
  })

  function load(): Promise<PortalDoctorList> {
    const connections = idsOf(connectionList)
    return doctorsService.getPortalDoctorList(
      connections.length ? { connection_list: connections } : providerId ? providerIdOf(Number(providerId), isFacility) : {})
  }
  const waitingIn = (lists: PortalDoctorList) => NEED_CREDENTIALS.flatMap((list) => lists[list])

  // With one portal to do, or none, there is nothing to choose
  let hasDecided = false
  watch(() => vm.found.data, (lists) => {
    if (!lists || hasDecided) return
    hasDecided = true
    const [portal, ...others] = waitingIn(lists)
    if (!portal) {
      return void leadOn('medical_connection_list', {
        isFinalState: true, showModals: true, newConnectionsCount, tab: tabFor(String(params.isLab) === 'true'), alreadyConnectedConnection: true, goodNews,
      })
    }
    if (others.length || allAffectedConnections || lists.unsupported_portals.length) {
      const unsupported = lists.unsupported_portals.map(({ id }) => id)
      if (unsupported.length) doctorsService.markPortalSeen(unsupported).catch(() => {})
    } else void leadOn(...wayTo(portal, lists.practice_pending_credentials.includes(portal), !portal.physician_names[0]))
  })

  function wayTo(portal: Portal, isPracticeWaiting = false, isPractice?: boolean) {
    const lists = vm.found.data!
    const isRetry = lists.wrong_credentials_portals.includes(portal)
    return [isRetry ? 'provide_portal_credential' : 'mrc_walkthrough', {
      connectionList, allAffectedConnections, affectedConnections: portal.affected_member_connections, isMoreConnections: waitingIn(lists).length > 1,
      portalName: portal.name, providerId, isFacility: isPractice, isProviderCredentialsFlow: isPracticeWaiting || 'unknown_organization' in portal,
    }] as const
  }
  function connect(portal: Portal) {
    const [state, own] = wayTo(portal)
    void commonUtils.goToState(state, own, 'portal_doctors_list', params)
  }

  async function remove(portal: Portal) {
    vm.apiError = undefined
    const failure = 'An error occurred while removing the connection(s). Please contact us at [[email]].'
    try {
      const { other, reasonId } = await commonUtils.openRemoveConnectionModal().result
      await newest(doctorsService.dismissPortalCredentials({
        member_connection_ids: portal.affected_member_connections, reason_id: reasonId, ...other && { other },
      }))
      for (const list of PORTAL_LISTS) vm.found.data![list] = vm.found.data![list].filter(({ id }) => id !== portal.id)
    } catch (error) {
      vm.resetItem.reset?.()
      // Dismissed with true when there was nothing to choose from, and without anything by the member.
      if (error) vm.apiError = failureOf(error, failure)
    }
  }
  function goBack() { void commonUtils.goBackToState(params.params, 'doctors_list') }
  return vm
}
export type PortalDoctorsCtrl = ReturnType<typeof PortalDoctorsCtrl>
