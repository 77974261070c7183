import type { MomentInput } from 'moment'
import { computed, nextTick, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { isSameId } from '@/core/isSameId'
import { endlessList } from '@/core/loading/endlessList'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { endOfDay, toDay } from '@/core/texts/days'
import { readWayBack } from '@/core/wayBack'
import { toUTC } from '@/shared/commonUtils/dates/toUTC'
import { filterPanel } from '@/shared/filter_button/filterPanel'
import { openAssessment } from '@/shared/health_timeline/openAssessment'
import type { Choice } from '@/shared/records/choice'
import type { MedicalHistoryItem } from '@/shared/records/medicalHistory'
import { introduction } from '../introduction'
import type { MedicalHistoryPage } from '../myHealthService'

const {
  formats: { filterDateTime }, HISTORY_COUNT_TO_REQUEST: PAGE, settings: { NOT_FOUND }, templateUrls, TOTAL_HISTORY_LOAD_LIMIT,
  USER_INTERACTIONS,
} = OV_CONSTANTS
const BELOW_HEADER = 100
const SCREENFUL = 12
/** On the way back from these pages, entries come from the cache. */
const SIDE_STEPS = ['claim_detail', 'claims_list', 'my_fitness', 'clinical_summary', 'labs']

/** The local day of `from` or `to` in the address, which are times in UTC, or days. */
const dayOf = (date: unknown) => toDay(Orvia.filters.toLocalTime(date as string | undefined, OV_CONSTANTS.ISO_DATE_FORMAT))

/** All visits, claims and assessments of the member, the latest first. */
export function HealthTimelineCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, dynamicSettingsService, healthIDService, iOSHealthService, myHealthService, profileService } = services
  const { rootScope } = Orvia
  const rights = rootScope.kinfoldSectionPermissions
  const mayRead = !!rights?.healthTimeline.read && (rights.claims.read || rights.encounter.read)
  if (!SIDE_STEPS.includes(rootScope.fromState?.name ?? '')) commonUtils.emptyHttpCache()
  void iOSHealthService.updateAppleHealthData()

  /** Taken from the address, so that they outlive a reload. */
  const filters = reactive({
    category: (params.category as string[]).filter((id) => /^\d+$/.test(id)).map(Number),
    startDate: dayOf(params.from) as MomentInput, endDate: dayOf(params.to) as MomentInput,
  })
  const openEntries = reactive(new Set<number>())
  /** Index of the entry that was opened. Back from it, the list begins with its page. */
  const firstIndex = Number(params.medicalHistoryIndex) || 0

  const period = () => ({
    from_date: filters.startDate ? toUTC(toDay(filters.startDate)?.startOf('day'), filterDateTime) : undefined,
    to_date: filters.endDate ? toUTC(endOfDay(filters.endDate), filterDateTime) : undefined,
  })
  async function ask(page: number) {
    const { count, medical_history } = await myHealthService.getMedicalHistory({
      page, ...period(), category: filters.category.length ? filters.category : undefined, id: Number(params.id) || undefined,
      ...params.physician ? { physician: Number(params.physician) } : { practice: Number(params.practice) || undefined },
    }).catch((error: ApiError): MedicalHistoryPage => {
      // Without any entry the platform may answer 404 even for the first page.
      if (page > 1 || error.status !== NOT_FOUND) throw error
      return { count: 0, medical_history: [] }
    })
    for (const entry of medical_history) if (isWanted(entry)) openEntries.add(entry.id)
    // Empty entries were left out, so a short page may not be the last.
    return { results: medical_history, next: medical_history.length >= PAGE || (medical_history.length > 0 && page * PAGE < (count ?? 0)) }
  }
  const history = mayRead ? endlessList(ask, {
    firstPage: Math.floor(firstIndex / PAGE) + 1, mostPages: TOTAL_HISTORY_LOAD_LIMIT / PAGE,
  }) : undefined

  const vm = reactive({
    history, filters,
    mayFilter: mayChange('claims'),
    mayConnectInsurance: mayChange('claims') && !profileService.getPayor(),
    isBackEnabled: !!readWayBack().back,
    choices: mayRead ? loading(askChoices) : undefined,
    filterCount: computed(() => commonUtils.getFilterCount(filters)),
    panel: filterPanel('Health Timeline', 'Timeline Filters'),
    showsAmounts: true,
    openEntries,
    resetFilters, openClaim, openAnswers, setOpen, goBack,
    connectInsurance: () => void openPage('add_insurance_plan'),
  })

  /** Loads the categories, and drops unknown ones of the address, which would filter the list unseen. */
  async function askChoices() {
    let known: Choice[] = []
    try {
      return known = await healthIDService.getMedicalHistoryCategoryChoices()
    } finally {
      const category = filters.category.filter((id) => known.some((choice) => choice.id === id))
      if (category.length < filters.category.length) filters.category = category
    }
  }

  function resetFilters() {
    Object.assign(filters, { category: [], startDate: undefined, endDate: undefined })
    scrollTo({ top: 0 })
  }
  function setOpen(id: number, isOpen = false) {
    if (isOpen) openEntries.add(id)
    else openEntries.delete(id)
  }
  function goBack() {
    if (vm.panel.isOpen) void vm.panel.show(false)
    else void leadBack('dashboard')
  }

  /** Notes the entry in the address, so that every way back leads to it. Returns its index. */
  async function keepPlace(entry: MedicalHistoryItem) {
    const medicalHistoryIndex = (history!.firstPage - 1) * PAGE + history!.rows.findIndex(({ id }) => id === entry.id)
    await noteInAddress({ claimId: entry.claim_id, isClaimNumber: undefined, medicalHistoryIndex })
    return medicalHistoryIndex
  }
  async function openClaim(entry: MedicalHistoryItem) {
    const medicalHistoryIndex = await keepPlace(entry)
    void openPage('claim_detail', { claimIds: entry.claim_id, date: entry.date, medicalHistoryIndex })
  }
  async function openAnswers(entry: MedicalHistoryItem) {
    await keepPlace(entry)
    openAssessment(entry)
  }

  /** Whether the address asks for this entry, or for a claim that it belongs to. */
  function isWanted({ claim_ids, claim_numbers, id }: MedicalHistoryItem): boolean {
    const covered: unknown[] = (params.isClaimNumber ? claim_numbers : claim_ids) ?? []
    return isSameId(id, params.id) || (!!params.claimId && covered.some((one) => isSameId(one, params.claimId)))
  }
  let isOnTheWay = !!(params.id || params.claimId || firstIndex)
  /** Loads pages until the wanted entry is there, with enough rows below to scroll it to the top. Filtering stops this. */
  function arrive(rows: MedicalHistoryItem[]) {
    if (!isOnTheWay || !rows.length) return
    const entry = (firstIndex ? rows[firstIndex - (history!.firstPage - 1) * PAGE] : undefined) ?? rows.find(isWanted)
    isOnTheWay = !entry || (!history!.isComplete && rows.length - rows.indexOf(entry) < SCREENFUL)
    if (entry) commonUtils.scrollToId(`entry-${entry.id}`, BELOW_HEADER)
    if (isOnTheWay) void nextTick(() => history!.more())
    else if (firstIndex) void noteInAddress({ medicalHistoryIndex: undefined })
  }

  const introduce = introduction()
  function introduceTimeline(medicalHistories: MedicalHistoryItem[]) {
    void introduce(USER_INTERACTIONS.SHOW_HEALTH_TIMELINE_EXPLAINER_MODAL, {
      templateUrl: templateUrls.simpleExplainerModal, controller: 'HealthTimelineExplainerModalCtrl', size: 'SIZE_400',
      resolve: { medicalHistories },
    })
  }

  dynamicSettingsService.memberDynamicSettings()
    .then(({ client_info }) => { vm.showsAmounts = !client_info?.disable_claims_financials_page }, () => {})
  if (history) {
    watch(() => history.rows, arrive)
    watch(() => history.rows.length > 0 || history.isComplete, () => introduceTimeline(history.rows), { once: true })
    watch(() => [filters.category, filters.startDate, filters.endDate], () => {
      const { from_date: from, to_date: to } = period()
      isOnTheWay = false
      void noteInAddress({ category: filters.category, from, to, medicalHistoryIndex: undefined })
      // Clear the rows, which don't match the new filters.
      history.rows = []
      void history.restart()
    })
  }
  return vm
}
export type HealthTimelineCtrl = ReturnType<typeof HealthTimelineCtrl>
