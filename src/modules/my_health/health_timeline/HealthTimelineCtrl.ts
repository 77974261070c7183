import { computed, nextTick, reactive, watch } from 'vue'
import type { MomentInput } from 'moment'
import { areaService } from '@/core/areaService'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { endlessList } from '@/core/loading/endlessList'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { endOfDay, toDay } from '@/core/texts/days'
import { translate } from '@/core/texts/texts'
import { toUTC } from '@/shared/commonUtils/dates/toUTC'
import { introduction } from '../introduction'
import type { MedicalHistoryItem } from '../myHealthService'

const {
  formats: { filterDateTime }, HISTORY_COUNT_TO_REQUEST: PAGE, templateUrls, TOTAL_HISTORY_LOAD_LIMIT, USER_INTERACTIONS,
} = OV_CONSTANTS
/** Whoever comes back from these finds what was fetched before. */
const SIDE_STEPS = ['claim_detail', 'my_fitness', 'clinical_summary', 'labs']

/** All visits, claims and assessments of the member, the latest first. */
export function HealthTimelineCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, dynamicSettingsService, healthIDService, myHealthService, profileService } = services
  const { rootScope } = Orvia
  const rights = rootScope.kinfoldSectionPermissions
  const mayRead = !!rights?.healthTimeline.read && (rights.claims.read || rights.encounter.read)
  if (!SIDE_STEPS.includes(rootScope.fromState?.name ?? '')) commonUtils.emptyHttpCache()
  areaService('iOSHealthService')?.updateAppleHealthData()

  /** The filters are those of the address, so that they outlive a reload. */
  const filters = reactive({
    category: [params.category ?? []].flat().map(Number).filter(Boolean),
    startDate: toDay(params.from as string) as MomentInput, endDate: toDay(params.to as string) as MomentInput,
  })
  /** Back from a claim, the list begins with all pages down to its entry. */
  const firstPages = Math.floor((Number(params.medicalHistoryIndex) || 0) / PAGE) + 1

  const period = () => ({
    from_date: filters.startDate ? toUTC(toDay(filters.startDate)?.startOf('day'), filterDateTime) : undefined,
    to_date: filters.endDate ? toUTC(endOfDay(filters.endDate), filterDateTime) : undefined,
  })
  const ask = (page: number) => myHealthService.getMedicalHistory({
    page, ...period(), category: filters.category.length ? filters.category : undefined, id: Number(params.id) || undefined,
    ...params.physician ? { physician: Number(params.physician) } : { practice: Number(params.practice) || undefined },
  }).then(({ medical_history }) => medical_history)

  const history = mayRead ? endlessList(async (number) => {
    const pages = number === 1
      ? await Promise.all(Array.from({ length: firstPages }, (_, index) => ask(index + 1))) : [await ask(number + firstPages - 1)]
    return { results: pages.flat(), next: pages.at(-1)!.length === PAGE && number * PAGE < TOTAL_HISTORY_LOAD_LIMIT }
  }) : undefined

  const vm = reactive({
    history, filters,
    mayFilter: mayChange('claims'),
    mayConnectInsurance: mayChange('claims') && !profileService.getPayor(),
    isBackEnabled: !!commonUtils.decodeParams(params.params).back,
    choices: mayRead ? loading(() => healthIDService.getMedicalHistoryCategoryChoices()) : undefined,
    filterCount: computed(() => commonUtils.getFilterCount(filters)),
    isFiltering: false,
    showsAmounts: true,
    openEntries: new Set<number>(),
    filterTimeline, resetFilters, openClaim, setOpen,
    connectInsurance: () => void commonUtils.goToState('add_insurance_plan', {}, 'health_timeline', { ...params }),
  })

  function filterTimeline(isFiltering = false) {
    vm.isFiltering = isFiltering
    rootScope.pageTitle = translate(isFiltering ? 'Timeline Filters' : 'Health Timeline')
    scrollTo({ top: 0 })
  }
  function resetFilters() {
    Object.assign(filters, { category: [], startDate: undefined, endDate: undefined })
    scrollTo({ top: 0 })
  }
  function setOpen(id: number, isOpen = false) {
    if (isOpen) vm.openEntries.add(id)
    else vm.openEntries.delete(id)
  }

  function openClaim(entry: MedicalHistoryItem) {
    const medicalHistoryIndex = history!.rows.findIndex(({ id }) => id === entry.id)
    void commonUtils.goToState('claim_detail', { claimIds: entry.claim_id, date: entry.date, medicalHistoryIndex },
      'health_timeline', { ...params, medicalHistoryIndex })
  }

  /** The entry, or the entries of the claim, that the address asks for. */
  function wanted({ claim_ids = [], claim_numbers = [], id }: MedicalHistoryItem) {
    if (params.id) return id === Number(params.id)
    return params.isClaimNumber ? claim_numbers.includes(String(params.claimId)) : claim_ids.includes(Number(params.claimId))
  }
  const showEntry = (id?: number) =>
    nextTick(() => { document.getElementById(`entry-${id}`)?.scrollIntoView({ block: 'center' }) })

  let hasArrived = false
  function arrive(rows: MedicalHistoryItem[]) {
    if (hasArrived || !rows.length) return
    if (params.medicalHistoryIndex) {
      hasArrived = true
      void showEntry(rows[Number(params.medicalHistoryIndex)]?.id)
      void noteInAddress({ medicalHistoryIndex: undefined })
    } else if (params.id || params.claimId) {
      const found = rows.filter(wanted)
      hasArrived = found.length > 0
      for (const { id } of found) vm.openEntries.add(id)
      if (hasArrived) void showEntry(found[0]!.id)
      else void nextTick(() => history!.more())
    }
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
      void noteInAddress({ category: filters.category.length ? filters.category : null, from, to })
      void history.restart()
    })
  }
  return vm
}
export type HealthTimelineCtrl = ReturnType<typeof HealthTimelineCtrl>
