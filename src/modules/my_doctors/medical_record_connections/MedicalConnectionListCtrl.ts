/*
 * Drives the list of medical record connections, on a tab for providers or one for labs. Filters
 * and the ids in the address feed `load`, which sorts the answer into buckets, and a change to
 * either loads again. A watcher on the answer corrects the view and offers labs where none is
 * connected. The first answer also sets off `tellNews`, which explains a new connection according
 * to flags in the address. `goBack` reads such a flag as well, to choose between the usual way
 * back and the start of the flow.
 */
import { computed, reactive, ref, watch } from 'vue'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { rememberPlace } from '@/core/rememberPlace'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import { supportLink, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import { encodeWayBack, readWayBack, startOfFlow } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'
import { filterPanel } from '@/shared/filter_button/filterPanel'
import type { LabPortalChoice } from '@/modules/my_health/labs/lab'
import { portalNames } from '@/modules/my_chart/portalNames'
import { idsOf } from '../recordsFlow'
import { allLists, bucketsOf, filtersToQuery } from './connectionBuckets'
import type { ConnectionBuckets, ConnectionFilters } from './connectionBuckets'

/**
 * The tab keys are taken by position, so reordering the constant would swap the two tabs.
 */
const {
  CONNECT_MYCHART_MODAL_TEXT: { GET_MEDICAL_RECORD }, EMPTY, images, MEDICAL_RECORDS_TAB_KEY: [PROVIDERS, LABS],
} = OV_CONSTANTS

interface Shown { filters: ConnectionFilters, view: 'all' | 'pending' | 'ending' }
/** `isFiltered` belongs to this answer: the filters may have changed since. */
interface Found extends ConnectionBuckets { isFiltered: boolean }

/** The connections that bring the member's records, and those that need action. */
export function MedicalConnectionListCtrl(services: Services, { params }: ScreenInputs) {
  const {
    commonUtils, doctorsService, dynamicSettingsService, healthIDService, loginFactory, mixPanelService, mrcUtils, myChartUtils,
    profileService,
  } = services
  // Anything other than the key for labs, including a missing tab, shows the providers.
  const tab = params.tab === LABS ? LABS! : PROVIDERS!
  const isLabs = tab === LABS
  /** Ids in the address, which limit the list. */
  const named = computed(() => commonUtils.decodeParams(params.filters) as { connections?: number[], physicians?: number[], practices?: number[] })
  // Flags count whether they come as `true` or as the text 'true'. A missing one becomes
  // 'undefined' and so counts as not set.
  const isSet = (name: string) => String(params[name]) === 'true'

  /** Restores the list on the way back from a connection. */
  const left = rememberPlace(`medical_connection_list ${tab}`, (): Shown => ({ filters: filters.value, view: vm.view }))
  // The callback above reads `filters` and `vm`, both declared after it, so it may run only once
  // the setup has passed them.
  const filters = ref<ConnectionFilters>(left?.filters ?? {})
  const here = whileHere()
  // Counts filters with a truthy value, so one that was switched back to false or undefined no
  // longer adds to the number.
  const filterCount = computed(() => Object.values(filters.value).filter(Boolean).length)

  // `reactive` unwraps the refs: `vm.filters` and `filters.value` are the same state, and a filter
  // set on the screen reaches the watcher below. `newConnections` is parsed once, with 0 for a
  // missing or unreadable count, and keeps its value when `tellNews` takes the count out of the
  // address.
  const vm = reactive({
    tab, isLabs, mayChange: mayChange('doctors'),
    filters, filterCount,
    panel: filterPanel('Medical Records', 'Authorization Filters'),
    view: left?.view ?? 'all' as Shown['view'],
    pendingTitle: computed((): string => translate(vm.connections.data?.expired.length ? 'Pending/Expired Connections' : 'Pending Connections')),
    heading: computed((): string => vm.view === 'pending' && !vm.panel.isOpen ? vm.pendingTitle : vm.panel.heading),
    connections: loading(load),
    specialities: isLabs ? undefined : loading(() => doctorsService.getDoctorSpecialities(true)),
    /** Labs to choose from while none is connected. */
    labs: undefined as Loading<LabPortalChoice[]> | undefined,
    /** The client's own patient portal, where there is one. */
    portal: loading(findPortal),
    newConnections: parseInt(String(params.newConnectionsCount)) || 0,
    isBarClosed: false,
    isBackEnabled: !!readWayBack().back,
    switchTab, resetFilters, open, connectRecords, connectPortal, connectLab, goBack, toggleEnding,
  })

  async function load(): Promise<Found> {
    const { connections, physicians, practices } = named.value
    // Worked out before the request, as the filters may be different once the answer is in. Of the
    // ids in the address, `connections` are the ones that count here.
    const isFiltered = !!connections?.length || filterCount.value > 0
    return { isFiltered, ...bucketsOf(allLists(await doctorsService.getConnectionList({
      ...filtersToQuery(filters.value, isLabs), connections, practices, physicians: isLabs ? undefined : physicians,
    }))) }
  }
  // `deep` is needed for filters that are changed in place, without a new object.
  watch([filters, named], () => vm.connections.load(), { deep: true })
  whenSent(() => vm.connections.load())
  // Clears both sources of limits. Ids left in the address would go on narrowing the list after
  // the filters are gone.
  function resetFilters() {
    filters.value = {}
    if (params.filters) void noteInAddress({ filters: undefined })
  }
  // Also guards a view restored by `rememberPlace`, whose entries may be gone by now. 'ending'
  // needs ending connections and 'pending' a count above 0; otherwise the view falls back to
  // 'all'.
  watch(() => vm.connections.data, (data) => {
    if (!data) return
    // The filters may have emptied the current view.
    if (vm.view === 'ending' ? !data.ending.length : !data.pendingCount) vm.view = 'all'
    // An empty answer under a filter doesn't prove that no lab is connected, so the choice is
    // offered for unfiltered ones. `??=` requests it once, although this watcher runs again after
    // later loads.
    if (isLabs && data.isEmpty && !data.isFiltered) vm.labs ??= loading(() => healthIDService.getLabListDropDown({ image: EMPTY }))
  })
  // Waits for the first answer, because `tellWhatComes` reads it. `once` keeps later loads from
  // telling the news again.
  watch(() => !!vm.connections.data, tellNews, { once: true })
  titlePage(() => vm.heading)

  async function findPortal() {
    // The profile's answer isn't read here, but the steps below start only when it has arrived.
    const [settings] = await Promise.all([dynamicSettingsService.memberDynamicSettings(), profileService.getProfile()])
    if (!settings.is_mychart_integration_enabled) return undefined
    const [isActive, { clientName, myChartOrgNameLong }] = await Promise.all([isPortalActive(), portalNames()])
    return { isActive, title: myChartOrgNameLong, client: clientName }
  }
  // Without a connection the answer is false at once, except in the edition that `isVelmont` tells
  // of. An expired token makes the outcome of its refresh decide. With a valid token other
  // editions count as active, while that one still asks for the member's token.
  async function isPortalActive() {
    if (!isVelmont() && !myChartUtils.isMyChartConnected()) return false
    if (myChartUtils.isMyChartAccessTokenExpired()) return myChartUtils.refreshMyChartAccessToken()
    return !isVelmont() || mrcUtils.tokenServiceGetMemberToken({ connection_hub_id: Orvia.rootScope.clientSlug! })
  }

  /** After a new connection, explains once what happens next. */
  function tellNews() {
    const isEnd = isSet('isFinalState') && isSet('showModals')
    const isRefused = isSet('tfaRejectedConnection')
    // Takes the flags out of the address before a window opens, so that reloading the page doesn't
    // tell the same news again. `isFinalState` stays, as `goBack` still needs it.
    if (isEnd || isRefused) void noteInAddress({ newConnectionsCount: undefined, showModals: undefined, tfaRejectedConnection: undefined })
    if (isRefused) tellOfSecondStep()
    if (isEnd && !isSet('goodNews')) void tellWhatComes()
  }
  // Opens one window at most, and the first case that fits wins: a repeated sync, then credentials
  // that were added or are being checked, then portals that aren't supported.
  async function tellWhatComes() {
    const heading = translate('Sit back. The hard part’s on us.')
    if (isSet('alreadyConnectedConnection')) {
      return commonUtils.openWaitingStateModal(heading, translate(
        'We’ll get to work re-syncing your data for this connection. Your updated medical records will appear in your account before long.'))
    }
    // `data` is certain to be there, since `tellNews` runs only after the first answer.
    if (isSet('portalCredentialAdded') || vm.connections.data!.isBeingChecked) {
      return commonUtils.openWaitingStateModal(
        heading, translate('Your information should be available in matter of days. If we run into any issues with your credentials, we’ll notify you ASAP!'),
        'MRC - Submit Credentials - Sit Back modal opened', { affectedMemberConnections: idsOf(readWayBack().params?.connectionList) })
    }
    // A failed request becomes undefined and shows nothing, as this window is just extra
    // information.
    const portals = await here(doctorsService.getPortalDoctorList({ connection_list: named.value.connections }).catch(() => undefined))
    if (portals?.unsupported_portals.length) commonUtils.openUnsupportedPortalModal(portals)
  }
  function tellOfSecondStep() {
    mixPanelService.trackEvent('MRC - TFA rejected connection modal opened')
    commonUtils.genericInfoModal({
      image: images.alert, removeImgBg: true, heading: translate('We can’t connect right now.'),
      paragraphs: [
        translate('It seems you have two-factor authentication (2FA) turned on for this portal. (That’s where you get a text or email with a special code to verify it’s you.)'),
        translate('Unfortunately, we can’t connect when this step is turned on. We\'ll let you know when we support this in the future.'),
        translateMarkup('Please [[aTagStart]]Contact Support[[aTagEnd]] if you have any questions!', { aTagStart: supportLink('support') }),
      ],
      buttons: [{ id: 'got-it', text: translate('Got It') }],
      onLink: () => loginFactory.liveChat('MRC - TFA Rejected Connection - Live Chat'),
    })
  }

  // Navigation

  function open(connectionId: number) { void openPage('medical_connection_detail', { connectionId }) }
  function connectRecords() { void openPage('find_a_doctor_mrc_flow') }
  function connectPortal() {
    if (isVelmont()) void mrcUtils.initiateConnectionHubFlow({ connection_hub_id: Orvia.rootScope.clientSlug! })
    else void myChartUtils.openConnectMychartModal(undefined, undefined, GET_MEDICAL_RECORD)
  }
  function connectLab(id: number) { commonUtils.openMedicalRecordModal(id, true, 'medical_connection_list', params) }
  function switchTab(next: string) {
    if (next === tab) return
    // Hands the start of the flow on to the other tab, so that "Back" can still find it there.
    // Without a start, the `params` already in the address are kept.
    const start = startOfFlow()
    void leaveFor('medical_connection_list', {
      tab: next, filters: params.filters, params: start ? encodeWayBack(start) : params.params,
    }, { reload: true })
  }
  // Does nothing while no connection is ending or when the member arrived with new ones. From
  // 'pending' it goes to 'ending', not to 'all'.
  function toggleEnding() {
    if (vm.connections.data?.ending.length && !vm.newConnections) vm.view = vm.view === 'ending' ? 'all' : 'ending'
  }

  /** After a new connection, "Back" leads to where the member started. */
  function goBack() {
    // Goes back one layer per call: first the open filter panel closes, then the pending view
    // returns to the whole list, and only after that is the page left.
    if (vm.panel.isOpen) return void vm.panel.show(false)
    if (vm.view === 'pending') {
      vm.view = 'all'
      return
    }
    const start = startOfFlow()
    // Without `isFinalState` this is the ordinary way back. With it, the member returns to the
    // start of the flow, or goes to the doctors list if there is no start or its
    // `finalSuccessState` is this very list.
    if (!isSet('isFinalState')) void leadBack('doctors_list', {}, { with: { showModals: undefined } })
    else if (!start || start.finalSuccessState === 'medical_connection_list') void leaveFor('doctors_list')
    else void leadBack('doctors_list', {}, { to: start, with: { showModals: undefined } })
  }
  // The condition is false just in the pending view, where "Back" has to show the whole list again
  // instead of leaving the page.
  backBySteps(() => vm.view !== 'pending', goBack)
  return vm
}
export type MedicalConnectionListCtrl = ReturnType<typeof MedicalConnectionListCtrl>
