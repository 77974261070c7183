/*
 * Loads the portals behind a member's connections and lists those that aren't connected yet. The
 * first result decides whether the page is needed at all: with no portal waiting for credentials
 * it leads on to the connection list, and with a single one it may lead straight to that portal.
 * Otherwise the member connects or removes rows, and both the automatic and the chosen way build
 * their target in `wayTo`. The lists are loaded again through `whenSent`.
 */
import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sendQuietly, whenSent } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { portalRows } from '@/shared/records/portals'
import type { PortalDoctorList, PortalRow } from '@/shared/records/portals'
import type { ResetItem } from '@/shared/swipe_action/resetItem'
import { providerIdOf } from '../recordConnections'
import { idsOf, tabFor } from '../recordsFlow'
import { removingConnections } from '../removeConnections'

const { PORTAL_REQUEST_STATUSES: { FOUR: REFUSED, THREE: CONNECTED } } = OV_CONSTANTS
const NEED_CREDENTIALS = ['credentials_required_portals', 'wrong_credentials_portals', 'practice_pending_credentials']

/** The portals that hold the records of the providers whom the member has just authorized. */
export function PortalDoctorsCtrl({ doctorsService }: Services, { params }: ScreenInputs) {
  const { allAffectedConnections, connectionList, goodNews, newConnectionsCount, providerId } = params
  const isFacility = !!params.isFacility

  const vm = reactive({
    found: loading(load),
    /** There is nothing to choose, so the next page opens at once. */
    isSkipped: false,
    rows: computed((): PortalRow[] => vm.found.data
      ? portalRows(vm.found.data).filter(({ portal: { request_status } }) => request_status !== CONNECTED) : []),
    removing: removingConnections(
      () => translateMarkup('An error occurred while removing the connection(s). Please contact us at [[email]].')),
    /** Brings back swiped rows that stay after all. */
    resetItem: {} as ResetItem,
    connect, remove, goBack,
  })

  function load(): Promise<PortalDoctorList> {
    const connections = idsOf(connectionList)
    // Connections take precedence over the provider, and with neither the request carries no
    // filter. The id may arrive as a string, hence `Number`.
    return doctorsService.getPortalDoctorList(
      connections.length ? { connection_list: connections } : providerId ? providerIdOf(Number(providerId), isFacility) : {})
  }
  // Goes by the list that a portal is in, not by its `request_status`.
  const isWaiting = ({ list }: PortalRow) => NEED_CREDENTIALS.includes(list)

  // With one portal or none to connect, skip this page.
  let hasDecided = false
  watch(() => vm.found.data, (lists) => {
    // Later loads change `found.data` too. Without the flag, a reload could carry the member off a
    // page they are already using.
    if (!lists || hasDecided) return
    hasDecided = true
    const [row, ...others] = vm.rows.filter(isWaiting)
    const unsupported = lists.unsupported_portals.map(({ id }) => id)
    // A single waiting portal is skipped to only if nothing else needs showing. One waiting and
    // one unsupported portal keep the page open, and so do two waiting ones.
    vm.isSkipped = !row || !others.length && !allAffectedConnections && !unsupported.length
    if (!row) {
      return void leadOn('medical_connection_list', {
        isFinalState: true, showModals: true, newConnectionsCount, tab: tabFor(String(params.isLab) === 'true'), alreadyConnectedConnection: true, goodNews,
      })
    }
    if (vm.isSkipped) {
      // A portal that names no physician is passed on as that of a practice, whatever the page's
      // own `isFacility` says.
      return void leadOn(...wayTo(
        row, row.list === 'wrong_credentials_portals', row.list === 'practice_pending_credentials', !row.portal.physician_names[0]))
    }
    // Reached only when the page stays open, so portals that were skipped past are not marked as
    // seen.
    if (unsupported.length) sendQuietly(doctorsService.markPortalSeen(unsupported))
  })

  // Without `isPractice`, the page's own `isFacility` applies. The count of waiting rows includes
  // this one, so "more" begins at two.
  function wayTo({ portal }: PortalRow, isRetry: boolean, isPracticeWaiting = false, isPractice?: boolean) {
    return [isRetry ? 'provide_portal_credential' : 'mrc_walkthrough', {
      connectionList, allAffectedConnections, affectedConnections: portal.affected_member_connections,
      isMoreConnections: vm.rows.filter(isWaiting).length > 1, portalName: portal.name, providerId, isFacility: isPractice ?? isFacility,
      isProviderCredentialsFlow: isPracticeWaiting || 'unknown_organization' in portal,
    }] as const
  }
  // A refused portal goes straight to the credentials, and others go through the walkthrough
  // first.
  function connect(row: PortalRow) {
    const [state, own] = wayTo(row, row.portal.request_status === REFUSED)
    void openPage(state, own)
  }

  async function remove({ list, portal }: PortalRow) {
    // Read before the wait, because another row may have become the current one by the time the
    // removal ends.
    const { currentItem } = vm.resetItem
    await vm.removing.remove(portal.affected_member_connections, () => {
      // Takes the portal out of the loaded lists, and `rows` follows because it is computed from
      // them.
      vm.found.data![list] = vm.found.data![list].filter(({ id }) => id !== portal.id)
    })
    vm.resetItem.reset?.(currentItem)
  }
  function goBack() { void leadBack('doctors_list') }
  whenSent(() => vm.found.load())
  return vm
}
export type PortalDoctorsCtrl = ReturnType<typeof PortalDoctorsCtrl>
