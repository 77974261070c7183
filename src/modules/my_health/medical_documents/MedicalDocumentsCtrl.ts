import { computed, reactive, shallowRef, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import { endOfDay, toDay } from '@/core/texts/days'
import { toUTC } from '@/shared/commonUtils/dates/toUTC'
import { filterPanel } from '@/shared/filter_button/filterPanel'
import { isPossible } from '../timeframe/timeframe'
import type { Timeframe } from '../timeframe/timeframe'
import type { MedicalDocument } from './medicalDocsService'

const { formats: { filterDateTime }, templateUrls } = OV_CONSTANTS

/** The member's documents, on their own page or within others. */
export function MedicalDocumentsCtrl({ commonUtils, medicalDocsService, modalService }: Services, { params }: ScreenInputs) {
  const { endDate, startDate } = commonUtils.decodeParams(params.filters) as Timeframe
  const filters = reactive<Timeframe>({ startDate: toDay(startDate), endDate: toDay(endDate) })
  /** The timeframe that limits the list. Impossible days stay in their fields, and limit nothing. */
  const applied = shallowRef<Timeframe>(isPossible(filters) ? { ...filters } : {})
  /** Whether the timeframe applies. A search looks at all documents, until the member chooses a timeframe for what it found. */
  let hasTimeframe = true

  const vm = reactive({
    mayChange: mayChange('clinicalSummaryAll'),
    documents: loading(loadDocuments),
    searchText: '',
    /** Whether the list on the screen is filtered, even while the next one is loading. */
    isFiltered: commonUtils.getFilterCount(applied.value) > 0,
    filters,
    filterCount: computed(() => commonUtils.getFilterCount(applied.value)),
    panel: filterPanel('Medical Documents', 'Document Filters', closeFilters),
    searchDocuments, applyFilters, resetFilters, addMedicalDocument, docDetail,
  })

  function loadDocuments(): Promise<MedicalDocument[]> {
    const search = vm.searchText || undefined
    if (search && !hasTimeframe) return medicalDocsService.searchMedicalDocs({ search })
    const { endDate: end, startDate: start } = applied.value
    return medicalDocsService.getMedicalDocsOverview({
      search,
      from_date: start ? toUTC(toDay(start)?.startOf('day'), filterDateTime) : undefined,
      to_date: end ? toUTC(endOfDay(end), filterDateTime) : undefined,
    })
  }
  async function load() {
    const isFiltered = !!vm.searchText || vm.filterCount > 0
    await vm.documents.load()
    vm.isFiltered = isFiltered
  }

  function searchDocuments() {
    hasTimeframe = !vm.searchText
    void load()
  }
  /** With impossible days the phone's filter panel stays open and shows what is wrong. */
  function applyFilters() {
    if (!isPossible(filters)) return
    if (vm.panel.isOpen) void vm.panel.show(false)
    limitList()
  }
  function limitList() {
    applied.value = { ...filters }
    hasTimeframe = true
    void noteInAddress({ filters: vm.filterCount ? commonUtils.encodeParams(filters) : undefined })
    void load()
  }
  function closeFilters() {
    void vm.panel.show(false)
    applyFilters()
  }
  function resetFilters() {
    Object.assign(filters, { startDate: undefined, endDate: undefined })
    if (vm.panel.isOpen) limitList()
  }

  async function addMedicalDocument() {
    const isAdded = await modalService.open({
      templateUrl: templateUrls.medicalDocAddModal, controller: 'MedicalDocAddModalCtrl', backdrop: 'static',
      resolve: { extra_data: { doc_type: params.doc_type as string | undefined } },
    }).result.then(() => true, () => false)
    if (!isAdded) return
    if (params.auto_back) void leadBack('clinical_summary')
    else void load()
  }

  function docDetail(document: MedicalDocument) {
    modalService.open({
      templateUrl: templateUrls.medicalDocDetail, controller: 'MedicalDocDetailCtrl',
      resolve: { document },
    })
  }

  whenSent(load)
  watch(() => [filters.startDate, filters.endDate], () => { if (!vm.panel.isOpen) applyFilters() })
  if (String(params.isAddNewDocument) === 'true' && vm.mayChange) {
    watch(() => !!vm.documents.data, () => {
      void addMedicalDocument()
      void noteInAddress({ isAddNewDocument: undefined })
    }, { once: true })
  }
  return vm
}
export type MedicalDocumentsCtrl = ReturnType<typeof MedicalDocumentsCtrl>
