import type { MomentInput } from 'moment'
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { readWayBack } from '@/core/wayBack'
import type { ClaimsAndFinancials } from './claimsFinancialsService'
import { coverageProgress } from './coverageProgress'
import type { Category, CoverageProgress } from './coverageProgress'

const { ONBOARDING_TODOS } = OV_CONSTANTS
const REFRESH = '[[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'
const CONTACT = 'If problem persists, please contact us at [[email]].'

/** How far the member has got toward their plan's limits, and who has paid what. */
export function ClaimsFinancialsCtrl(services: Services, { params }: ScreenInputs) {
  const {
    claimsFinancialsService, commonUtils, dynamicSettingsService, loginFactory, mixPanelService, onboardingService,
    payorService, profileService,
  } = services
  const [forProfile, forPayor, forFigures, forTodos] = [latest(), latest(), latest(), latest()]

  const vm = reactive({
    title: '',
    isLoading: true,
    error: undefined as Markup | undefined,
    /** The member has a connected plan. */
    payorConnected: false,
    profile: undefined as MemberProfile | undefined,
    payorName: undefined as string | undefined,
    answer: undefined as ClaimsAndFinancials | undefined,
    progress: undefined as CoverageProgress | undefined,
    category: 'Individual' as Category,
    hasWayBack: !!readWayBack().back,
    mayChange: mayChange('claims'),
    /** The member ID is missing, and the figures could be collected with it. */
    lacksMemberId: computed((): boolean => !!vm.answer?.no_member_insurance_id && !!vm.answer.payor_scraper_integrated),
    isNotConnected: computed((): boolean =>
      !vm.payorConnected || (!!vm.answer?.no_member_insurance_id && !vm.answer.payor_scraper_integrated)),
    plan: computed((): ReturnType<typeof planDates> => planDates(vm.answer)),
    costs: computed((): ReturnType<typeof costsOf> => costsOf(vm.answer, vm.category)),
    begin,
    goBack: () => { void leadBack('dashboard') },
    openChat: () => loginFactory.liveChat(),
    connectInsurance: () => void openPage('add_insurance_plan'),
    connectProviders: () => void openPage('find_a_doctor'),
    openClaims: () => void openPage('claim_detail', { showHistoricClaim: true }),
    openHelp: () => void openPage('claims_help'),
    updateInsurance: () => void openPage('edit_insurance_plan', planToEdit()),
    updateCredentials: () => void openPage('edit_insurance_plan', { memberPayorId: vm.profile?.member_payor?.id }),
  })

  const planToEdit = () => ({
    memberPayorId: vm.profile?.member_payor?.id, memberPlanId: vm.answer?.member_plan_info?.[0]?.id,
  })
  function failed(error: unknown, text: string, hint: string) {
    if (commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) return
    vm.error = translateMarkup(`${text} ${hint}`)
  }

  function begin() {
    vm.isLoading = true
    vm.error = undefined
    void load().finally(() => { vm.isLoading = false })
  }
  async function load() {
    try {
      vm.profile = await forProfile(profileService.getProfile())
    } catch (error) {
      failed(error, 'An error occurred while loading data.', REFRESH)
      return
    }
    vm.payorConnected = !!profileService.getPayor()
    if (!vm.payorConnected) return
    await Promise.all([loadPayor(), loadFigures()])
    if (vm.lacksMemberId && vm.mayChange) await leadOn('edit_insurance_plan', planToEdit())
  }

  async function loadPayor() {
    const id = vm.profile?.member_payor?.id
    if (!id) return
    try {
      vm.payorName = (await forPayor(payorService.getMemberPayor(id))).payor
    } catch (error) {
      failed(error, 'An error occurred while pre-populating payor details.', REFRESH)
    }
  }

  async function loadFigures() {
    try {
      const answer = await forFigures(claimsFinancialsService.getClaimsAndFinancials())
      vm.answer = answer
      if (!answer.no_member_insurance_id) {
        vm.progress = coverageProgress(answer)
        mixPanelService.trackEvent('Get Claims and Financials')
      }
    } catch (error) {
      mixPanelService.trackEvent('Error getting claims and financials')
      failed(error, 'An error occurred while getting claims financials.', CONTACT)
      return
    }
    await completeTodo()
  }

  async function completeTodo() {
    try {
      const { incomplete_task = [] } = await forTodos(onboardingService.getTodosList({}, true))
      if (incomplete_task.some(({ title }) => title === ONBOARDING_TODOS.VIEW_INSURANCE.id)) {
        void onboardingService.markViewInsuranceTodoComplete()
      }
    } catch (error) {
      failed(error, 'An error occurred while loading data.', REFRESH)
    }
  }

  void dynamicSettingsService.clientFeatures().then(
    ({ mychart }) => { vm.title = commonUtils.getClaimsAndFinancialsName(mychart?.enabled) },
    () => { vm.title = commonUtils.getClaimsAndFinancialsName() })
  if (String(params.isConnectNewInsurance) === 'true') void leadOn('add_insurance_plan')
  else begin()
  return vm
}
export type ClaimsFinancialsCtrl = ReturnType<typeof ClaimsFinancialsCtrl>

/** A plan without an end runs for a year. */
function planDates({ member_plan_info }: ClaimsAndFinancials = {}) {
  const start = toDay(member_plan_info?.[0]?.effective_date)
  if (!start) return undefined
  const end = toDay(member_plan_info?.[0]?.end_date)
  const long = (date: MomentInput) => moment(date).format('LL')
  const short = (date: MomentInput) => moment(date).format('MM/DD/YY')
  return {
    effective: long(start), end: long(end ?? moment(start).add(1, 'year').subtract(1, 'day')),
    from: short(start), until: end && short(moment.min(end, moment())),
  }
}

/** The claims and payments of the member alone, or of everybody on the plan. */
function costsOf(answer: ClaimsAndFinancials = {}, category: Category) {
  const isAlone = category === 'Individual'
  const history = (isAlone ? answer.individual_payment_history : answer.payment_history) ?? []
  return {
    claimCount: (isAlone ? answer.total_individual_claims_in_past_months : answer.total_claims_in_past_months) ?? 0,
    history: history.map(({ insurance_paid, member_paid, month_name }) =>
      ({ month_name, member_paid: Number(member_paid) || 0, insurance_paid: Number(insurance_paid) || 0 })),
    bySelf: category === 'Family' ? answer.paid_by_self : answer.individual_paid_by_self,
    byInsurance: category === 'Family' ? answer.paid_by_insurance : answer.individual_paid_by_insurance,
  }
}
