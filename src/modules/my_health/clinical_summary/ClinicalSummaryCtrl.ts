import { computed, nextTick, reactive, ref, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import { endOfDay, toDay } from '@/core/texts/days'
import { readWayBack } from '@/core/wayBack'
import { toUTC } from '@/shared/commonUtils/dates/toUTC'
import { filterPanel } from '@/shared/filter_button/filterPanel'
import { introduction } from '../introduction'
import { testsOf } from '../labs/labList'
import { endsBeforeStart, isPossible } from '../timeframe/timeframe'
import type { Timeframe } from '../timeframe/timeframe'
import { addRecords } from './addRecords'
import { emptySections } from './emptySections'
import type { EmptySections } from './emptySections'
import { portalImport } from './portalImport'
import { summaryBlocks } from './summaryBlocks'
import type { SummaryBlock } from './summaryBlocks'

const {
  CARE_NEED_MIXPANEL_TEXT, CLINICAL_SUMMARY_SCROLL_ID, formats: { filterDateTime }, MY_HEALTH_MIXPANEL_TEXT,
  templateUrls, THEME_NAME, USER_INTERACTIONS,
} = OV_CONSTANTS
/** Room for the page header. */
const SCROLL_OFFSET = 150

/** The member's health summary, one block for each kind of record. */
export function ClinicalSummaryCtrl(services: Services, { params }: ScreenInputs) {
  const {
    $featureFlags: { fetchedFeatureFlags: flags }, clinicalSummaryService, commonUtils, dynamicSettingsService,
    familyMemberService, healthIDService, mixPanelService, modalService, profileService,
  } = services
  const { rootScope } = Orvia
  const rights = rootScope.kinfoldSectionPermissions
  const isBannerUndecided = clinicalSummaryService.getSensitiveDataHiddenBannerFlag() === null
  const filters = reactive<Timeframe>({ startDate: undefined, endDate: undefined })
  const showsSensitiveDataBanner = ref(clinicalSummaryService.getSensitiveDataHiddenBannerFlag())

  /** Requests labs and profile once per visit. Labs decide what can be shared, the profile whether the notice of hidden entries shows. */
  const askOnce = () => Promise.all([
    rights?.labs.read ? healthIDService.getLabTestsDetail().catch(() => undefined) : undefined,
    rights?.labs.read ? dynamicSettingsService.clientFeatures() : undefined,
    isBannerUndecided ? profileService.getProfile().catch(() => undefined) : undefined,
  ])
  let firstAnswers: ReturnType<typeof askOnce> | undefined
  let familyHasNoDiagnoses = false
  let unfilled: EmptySections | undefined
  /** Once the summary has shown, a failed reload opens no error page. */
  let isShown = false

  const vm = reactive({
    mayShare: mayChange('clinicalSummaryAll'),
    /** Also true for helpers who may see only the member's labs. */
    mayReadDocuments: !!rights?.clinicalSummaryAll.read,
    /** Records come from the providers' portals, so getting them needs the right to providers. */
    mayGetRecords: !!rights?.doctors.read,
    isBackEnabled: !!readWayBack().back,
    portals: portalImport(services),
    summary: rights?.clinicalSummaryPage.read ? loading(() => loadSummary().catch(keepOthers)) : undefined,
    /** The kind of record whose block reloads after an addition. */
    reloading: undefined as string | undefined,
    /** The kind of record whose reload has failed. */
    outdated: undefined as string | undefined,
    filters,
    filterCount: computed(() => commonUtils.getFilterCount(filters)),
    panel: filterPanel('Health Summary', 'Health Summary Filters', closeFilters),
    openBlocks: new Set<string>(),
    showsSensitiveDataBanner,
    blocks: computed((): SummaryBlock[] => vm.summary?.data && rights ? summaryBlocks(vm.summary.data.overview, {
      rights, isNewer: !!flags.useFHIRHealthData, hasJourneys: !!rootScope.journeyPermission,
      hasAllBlocks: !(flags.disableForAmbrell && THEME_CONSTANTS.APP_PORTAL === THEME_NAME.AMBRELL),
      familyHasNoDiagnoses: vm.summary.data.familyHasNoDiagnoses, hidesProviders: vm.summary.data.hidesProviders,
      openCareNeed, openCarePlan, openMedicine, editDiagnosis: (id) => adding.editMemberHLD(id),
    }) : []),
    reload, toggleBlock, applyFilters, resetFilters, goBack, shareDownloadRecord, openMedicalDocuments, closeSensitiveDataBanner,
    addData: (type: string) => adding.addData(type),
    openMedicalSources: () => leave('medical_sources'),
    getMedicalRecords: () => leave('medical_connection_list'),
    openDataPermissions: () => leave('security', { jumpToSectionId: 'data-permissions-setting' }),
  })

  async function loadSummary() {
    const { endDate, startDate } = filters
    firstAnswers ??= askOnce()
    firstAnswers.catch(() => { firstAnswers = undefined })
    const [overview, [labs, features, profile]] = await Promise.all([
      clinicalSummaryService.getClinicalSummaryOverview({
        from_date: startDate ? toUTC(toDay(startDate)?.startOf('day'), filterDateTime) : undefined,
        to_date: endDate && !endsBeforeStart(filters) ? toUTC(endOfDay(endDate), filterDateTime) : undefined,
      }, isShown),
      firstAnswers,
    ])
    const { family_health_history } = overview.summary
    if (family_health_history && !family_health_history.length) {
      familyHasNoDiagnoses = await familyMemberService.getFamilyMembers().then(({ length }) => length > 0, () => familyHasNoDiagnoses)
    }
    // If the member has closed the notice meanwhile, it stays closed.
    if (profile && clinicalSummaryService.getSensitiveDataHiddenBannerFlag() === null) {
      clinicalSummaryService.setSensitiveDataHiddenBannerFlag(!profile.display_sensitive_data)
    }
    showsSensitiveDataBanner.value = clinicalSummaryService.getSensitiveDataHiddenBannerFlag()
    isShown = true
    vm.outdated = undefined
    const isFiltered = !!(startDate || endDate)
    unfilled = emptySections(overview, labs && testsOf(labs), isFiltered ? unfilled : undefined)
    return {
      overview, isFiltered, familyHasNoDiagnoses, ...unfilled,
      hidesProviders: (section: string) => !!features?.clinical_summary_settings?.[section]?.providers?.hide,
    }
  }

  /** With a `type`, only the block of that kind shows as loading. */
  async function reload(type?: string) {
    vm.reloading = type
    await vm.summary?.load()
    vm.reloading = undefined
  }
  /** When the reload of a single kind fails, the summary stays as it was. */
  function keepOthers(error: unknown): Awaited<ReturnType<typeof loadSummary>> {
    if (!vm.reloading || !vm.summary?.data) throw error
    vm.outdated = vm.reloading
    return vm.summary.data
  }
  const adding = addRecords(services, params, reload)
  // 'any' is no block's kind, so no block shows as loading, and a failure leaves the summary as it is.
  whenSent(() => reload('any'))

  function toggleBlock(id: string) {
    if (!vm.openBlocks.delete(id)) vm.openBlocks.add(id)
  }

  /** "Done" on the phone closes the filters. With impossible days they stay open and show what is wrong. */
  function applyFilters() {
    if (isPossible(filters)) closeFilters()
  }
  function closeFilters() {
    void vm.panel.show(false)
    void reload()
  }
  function resetFilters() { Object.assign(filters, { startDate: undefined, endDate: undefined }) }

  function goBack() {
    if (vm.panel.isOpen) closeFilters()
    else void leadBack('dashboard')
  }
  const leave = (state: string, toParams = {}, scrollTo?: string) =>
    void openPage(state, toParams, { wayBack: { params: scrollTo ? { scrollTo } : {} } })

  function openCareNeed(careNeedId: number, careNeedName: string) {
    mixPanelService.trackEvent(CARE_NEED_MIXPANEL_TEXT, { careNeedName }, true, MY_HEALTH_MIXPANEL_TEXT, 'Health Summary')
    leave(vm.summary?.data?.overview.use_care_need_old_flow ? 'care_need_detail' : 'care_need_detail_page', { careNeedId }, 'careNeeds')
  }
  function openCarePlan(carePlanId: number, mixpanelName: string) {
    leave('member_care_plan_detail', { carePlanId, mixpanelName }, 'carePlans')
  }
  function openMedicine(memberPharmaceuticalId: number, scrollTo: string) {
    leave('medication_details', { memberPharmaceuticalId }, scrollTo)
  }
  function openMedicalDocuments() { leave('medical_documents', {}, CLINICAL_SUMMARY_SCROLL_ID.MEDICAL_DOCUMENTS) }

  function shareDownloadRecord(isDownload = false) {
    const { data, isLoading } = vm.summary ?? {}
    if (!data || isLoading) return
    if (data.hasData) {
      return leave(isDownload ? 'download_clinical_summary' : 'share_clinical_summary', { emptySections: data.empty.map(String) },
        CLINICAL_SUMMARY_SCROLL_ID.SHARE_PERSONAL_HEALTH_RECORD)
    }
    modalService.open({
      templateUrl: templateUrls.emptyClinicalSummaryShareModal, controller: 'EmptyClinicalSummaryShareModalCtrl',
      size: 'SIZE_504',
    })
  }

  function closeSensitiveDataBanner() {
    clinicalSummaryService.setSensitiveDataHiddenBannerFlag(false)
    showsSensitiveDataBanner.value = false
  }

  /** On the way back from a record, opens its block and scrolls to it. */
  async function showWhereItWas() {
    if (commonUtils.detectRefresh() || !params.scrollTo) return
    vm.openBlocks.add(String(params.scrollTo))
    await nextTick()
    commonUtils.scrollToId(String(params.scrollTo), SCROLL_OFFSET)
  }

  const introduce = introduction()
  async function introduceSummary(hasData: boolean) {
    const settings = await dynamicSettingsService.memberDynamicSettings().catch(() => undefined)
    await introduce(USER_INTERACTIONS.SHOW_CLINICAL_SUMMARY_EXPLAINER_MODAL, {
      templateUrl: templateUrls.iconPointsListExplainerModal, controller: 'ClinicalSummaryExplainerModalCtrl', backdrop: 'static',
      resolve: { hasData, clientName: settings?.client_info?.display_name },
    })
  }

  watch(() => vm.summary?.data, (summary) => {
    void showWhereItWas()
    // `hasData` only counts records that may be shared, so look for rows, too.
    if (!adding.openAskedFor()) void introduceSummary(summary!.hasData || vm.blocks.some(({ rows }) => rows.length))
  }, { once: true })
  watch(() => [filters.startDate, filters.endDate], () => {
    if (!vm.panel.isOpen && isPossible(filters)) void reload()
  })
  return vm
}
export type ClinicalSummaryCtrl = ReturnType<typeof ClinicalSummaryCtrl>
