import { computed, nextTick, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { filterPanel } from '@/shared/filter_button/filterPanel'
import { introduction } from '../introduction'
import { LabsPortalAuthModal } from '../modals/LabsPortalAuthModal'
import type { LabPortalChoice, LabResult } from './lab'
import { filterCount, filteredLabs, filteredPanels, isSameResult, labItem, panelItem, savedFilters, testsOf, unfiltered } from './labList'
import type { LabFilters, LabListItem, LabPanelItem } from './labList'

const { MEDICAL_RECORDS_TAB_KEY, templateUrls, USER_INTERACTIONS, VIEW_BY } = OV_CONSTANTS

/** The cached lists lack panels or test types, so these are requested again. */
let isIncomplete = false

interface OpenedLab { labId?: string, panelId?: number, openPanels?: number[] }

const isNewAbnormal = ({ abnormal, recent }: LabListItem) => abnormal && recent

/** The member's lab tests, one by one or in the panels they were taken in. */
export function LabsCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, healthIDService, mixPanelService, modalService, orviaValues: cache } = services
  /** The test that was opened, the panels that were open, and the filters. */
  const { labId, panelId, openPanels = panelId ? [panelId] : [], ...filters } =
    commonUtils.decodeParams(params.filterData) as Partial<LabFilters> & OpenedLab
  const rights = Orvia.rootScope.kinfoldSectionPermissions
  const mayRead = !!rights?.labs.read

  const vm = reactive({
    mayRead,
    isBackEnabled: !!readWayBack().back,
    records: mayRead ? loading(loadLabs) : undefined,
    portals: mayRead ? loading(async () => await healthIDService.getLabListDropDown() ?? []) : undefined,
    /** Error when panels or test types couldn't be loaded. The tests show without them. */
    missing: undefined as unknown,
    filters: savedFilters(filters),
    panel: filterPanel('Labs', 'Labs Filters'),
    openPanels: new Set([openPanels].flat()),
    isBannerClosed: false,
    chosenPortal: undefined as LabPortalChoice | undefined,

    heading: computed((): string => vm.isPanelView && !vm.panel.isOpen ? translate('Labs - Panels') : vm.panel.heading),
    filterCount: computed((): number => filterCount(vm.filters)),
    /** Without any panel the tests show, whatever the filter says. */
    isPanelView: computed((): boolean => vm.filters.viewBy === VIEW_BY.PANELS && !!vm.records?.data?.panelResults.length),
    /** In the panel view, only the tests whose latest result no panel shows. */
    labs: computed((): LabListItem[] => {
      const inPanels = vm.isPanelView ? vm.panels.flatMap(({ labs }) => labs) : []
      return filteredLabs(vm.records?.data?.testResults ?? [], vm.filters, !!params.newLabs).filter((lab) =>
        !inPanels.some((shown) => isSameId(shown.id, lab.id)
          && (isSameResult(shown, lab) || (shown.key === lab.key && shown.result_date > lab.result_date))))
    }),
    panels: computed((): LabPanelItem[] => filteredPanels(vm.records?.data?.panelResults ?? [], vm.filters, !!params.newLabs)),
    mayConnect: mayChange('doctors'),
    isWaiting: computed((): boolean => !!vm.records?.data?.labConnections.pending && !!rights?.doctors?.read),
    hasLabs: computed((): boolean => !!(vm.records?.data?.testResults.length || vm.records?.data?.panelResults.length)),
    abnormalLabCount: computed((): number => (vm.records?.data?.testResults ?? []).filter(isNewAbnormal).length),
    askForMissing, resetForm, togglePanel, labDetail, labSelected, addMoreLabs, viewAuthorization, showOnlyAbnormalLabs,
  })

  /** Requests the lists once, until sign-out or a switch of member. */
  async function loadLabs() {
    const hasTests = cache.testResults.length > 0
    if (!hasTests || isIncomplete) {
      vm.missing = undefined
      const note = (error: unknown) => { vm.missing = error }
      const [result, testTypes = [], panels] = await Promise.all([
        hasTests ? undefined : healthIDService.getLabTestsDetail(),
        healthIDService.getLabTestTypeChoices().catch(note), healthIDService.getLabPanels().catch(note),
      ])
      isIncomplete = !!vm.missing
      // Reactive, so that the list updates when a result is marked as seen.
      Object.assign(cache, reactive({ testTypes, panelResults: (panels ?? []).map(panelItem) }), hasTests ? {} : listsOf(result))
    }
    const { labConnections, panelResults, testResults, testTypes } = cache
    return { labConnections, panelResults, testResults, testTypes }
  }
  function listsOf(result?: LabResult | null) {
    const record: { [Key in keyof LabResult]?: LabResult[Key] | null } = result ?? {}
    const waiting = record.pending_lab_connections_list ?? []
    return reactive({
      testResults: testsOf(result).map(labItem),
      labConnections: {
        pending: waiting.length > 0, pendingLabName: waiting[0], pendingLength: waiting.length,
        isLabConnected: !!record.is_lab_connected, sourceDataReceived: !!record.source_data_recieved,
      },
    })
  }

  function askForMissing() {
    if (vm.portals?.error) void vm.portals.load()
    if (vm.missing) void vm.records?.load()
  }

  function resetForm() {
    vm.filters = unfiltered()
    scrollTo({ top: 0 })
  }

  function showOnlyAbnormalLabs() {
    const { orderBy, viewBy } = vm.filters
    // Clear search and timeframe, which would hide some abnormal results.
    vm.filters = { ...unfiltered(), orderBy, viewBy, isNormal: false }
    // Tests outside of panels are easier to find in the list of single tests.
    if (vm.labs.some(isNewAbnormal)) vm.filters.viewBy = VIEW_BY.LABS
  }

  function togglePanel(id: number) {
    if (!vm.openPanels.delete(id)) vm.openPanels.add(id)
  }

  /** Notes filters and scroll position for the way back. */
  async function saveLabListPosition(opened: OpenedLab = {}) {
    await noteInAddress({
      filterData: commonUtils.encodeParams({ ...vm.filters, ...opened }), scrollOffset: Math.round(scrollY) || undefined,
    })
  }

  async function restoreLabListPosition() {
    if (!labId) return
    await nextTick()
    const top = Number(params.scrollOffset)
    if (top) scrollTo({ top })
    else document.getElementById(panelId ? `panel-${panelId}-lab-${labId}` : `lab-${labId}`)?.scrollIntoView({ block: 'center' })
  }

  /** Opens a test with its results from all lists and panels, as the copy that was pressed may lack the newest. */
  async function labDetail({ key, report }: LabListItem, panelId?: number) {
    await saveLabListPosition({ labId: key, panelId, openPanels: [...vm.openPanels] })
    const copies = [...cache.testResults, ...cache.panelResults.flatMap(({ labs }) => labs)].filter((lab) => lab.key === key)
    void openPage('lab_detail', { report: testsOf({ test_results: [report, ...copies.map((lab) => lab.report)] })[0] })
  }

  async function viewAuthorization() {
    await saveLabListPosition()
    void openPage('medical_connection_list', { tab: MEDICAL_RECORDS_TAB_KEY[1] })
  }

  async function labSelected({ id, name, view_authorization }: LabPortalChoice) {
    // Clear the choice, so that members who decline can choose the same portal again.
    vm.chosenPortal = undefined
    if (view_authorization) return void viewAuthorization()
    mixPanelService.trackEvent('Get Medical Records - Labs', { isFacility: true, providerId: id, labName: name })
    // Save first: the form or survey behind the dialog leads back to this list.
    await saveLabListPosition()
    commonUtils.openMedicalRecordModal(id, true, 'labs', { ...params })
  }

  async function addMoreLabs() {
    const chosen = await modalService.open({
      templateUrl: templateUrls.labsPortalAuth, controller: LabsPortalAuthModal, backdrop: 'static',
      resolve: { portals: vm.portals! },
    }).result.catch(() => undefined)
    if (chosen) void labSelected(chosen)
  }

  const introduce = introduction()
  function introduceLabs() {
    void introduce(USER_INTERACTIONS.SHOW_LABS_EXPLAINER_MODAL, {
      templateUrl: templateUrls.simpleExplainerModal, controller: 'LabsExplainerModalCtrl',
      resolve: { hasNoLabs: !vm.records!.data!.testResults.length },
    })
  }

  watch(() => !!vm.records?.data, () => restoreLabListPosition(), { once: true })
  watch(() => vm.records?.data && vm.portals?.data, (isThere) => { if (isThere) introduceLabs() }, { once: true })
  return vm
}
export type LabsCtrl = ReturnType<typeof LabsCtrl>
