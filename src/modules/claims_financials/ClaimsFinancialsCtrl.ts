import type { MomentInput } from 'moment'
import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { numberOf } from '@/core/texts/numberOf'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import { readWayBack } from '@/core/wayBack'
import { isExpected } from '@/shared/commonUtils/errors/expectedStatuses'
import type { ClaimsAndFinancials } from './claimsFinancialsService'
import { categoriesOf, coverageProgress } from './coverageProgress'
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
  if (String(params.isConnectNewInsurance) === 'true') {
    void leadOn('add_insurance_plan')
    return
  }

  /** Loads a part that needs a connected plan. Without one, loads nothing. */
  const ofPlan = <Answer>(ask: (profile: MemberProfile) => Promise<Answer>) => loading(async () => {
    const member = await profileService.getProfile()
    return profileService.getPayor() ? ask(member) : undefined
  })
  const profile = loading(() => profileService.getProfile())
  const payor = ofPlan(async ({ member_payor }) => member_payor?.id ? (await payorService.getMemberPayor(member_payor.id)).payor : undefined)
  const figures = ofPlan(loadFigures)
  const todo = loading(completeTodo)
  const parts = [
    { part: profile, failure: `An error occurred while loading data. ${REFRESH}` },
    { part: payor, failure: `An error occurred while pre-populating payor details. ${REFRESH}` },
    { part: figures, failure: `An error occurred while getting claims financials. ${CONTACT}` },
    { part: todo, failure: `An error occurred while loading data. ${REFRESH}` },
  ]

  /** If one of these parts fails because the platform is overloaded, the figures show without it. */
  const isExtra = (part: object) => part === payor || part === todo

  const vm = reactive({
    title: '',
    /** Waits for `todo` only if the member ID is missing: then the page leads on to the plan once `todo` is done. */
    isLoading: computed((): boolean => parts.some(({ part }) => part.isLoading && (part !== todo || vm.lacksMemberId))),
    failure: computed((): Markup | undefined => {
      const failed = parts.find(({ part }) => part.error && !(isExtra(part) && isExpected(part.error)))
      return failed && translateMarkup(failed.failure)
    }),
    profile: computed((): MemberProfile | undefined => profile.data),
    payorName: computed((): string | undefined => payor.data),
    answer: computed((): ClaimsAndFinancials | undefined => figures.data?.answer),
    progress: computed((): CoverageProgress | undefined => figures.data?.progress),
    category: 'Individual' as Category,
    hasWayBack: !!readWayBack().back,
    mayChange: mayChange('claims'),
    /** The member ID is missing, and the figures could be collected with it. */
    lacksMemberId: computed((): boolean => !!vm.answer?.no_member_insurance_id && !!vm.answer.payor_scraper_integrated),
    isNotConnected: computed((): boolean =>
      !vm.answer || (!!vm.answer.no_member_insurance_id && !vm.answer.payor_scraper_integrated)),
    plan: computed((): ReturnType<typeof planDates> => planDates(vm.answer)),
    costs: computed((): ReturnType<typeof costsOf> => costsOf(vm.answer, vm.category)),
    again() { for (const { part } of parts) if (part.error) void part.load() },
    goBack: () => { void leadBack('dashboard') },
    openChat: () => loginFactory.liveChat(),
    connectInsurance: () => void openPage('add_insurance_plan'),
    connectProviders: () => void openPage('find_a_doctor'),
    openClaims: () => void openPage('claim_detail', { showHistoricClaim: true }),
    openHelp: () => void openPage('claims_help'),
    updateInsurance: () => void openPage('edit_insurance_plan', planToEdit()),
    updateCredentials: () => void openPage('edit_insurance_plan', { memberPayorId: profile.data?.member_payor?.id }),
  })

  const planToEdit = () => ({
    memberPayorId: profile.data?.member_payor?.id, memberPlanId: vm.answer?.member_plan_info?.[0]?.id,
  })

  async function loadFigures() {
    const answer = await claimsFinancialsService.getClaimsAndFinancials().catch((error: unknown) => {
      mixPanelService.trackEvent('Error getting claims and financials')
      throw error
    })
    if (answer.no_member_insurance_id) return { answer }
    const progress = coverageProgress(answer)
    const hasFigures = (category: Category) => progress.tabKeys[category].length > 0
    if (!hasFigures(vm.category)) vm.category = categoriesOf(answer).find(({ id }) => hasFigures(id))?.id ?? vm.category
    return { answer, progress }
  }
  /** Seeing the figures completes a to-do. */
  async function completeTodo() {
    if (!figures.data) return
    const { incomplete_task } = await onboardingService.getTodosList({}, true)
    if (incomplete_task.some(({ title }) => title === ONBOARDING_TODOS.VIEW_INSURANCE.id)) void onboardingService.markViewInsuranceTodoComplete()
  }
  whenSent(() => { for (const part of [profile, payor, figures]) void part.load() })
  watch(() => figures.data, (shown, before) => {
    if (!shown) return
    if (!before && !shown.answer.no_member_insurance_id) mixPanelService.trackEvent('Get Claims and Financials')
    void todo.load()
  })
  watch(() => !vm.isLoading && vm.lacksMemberId && vm.mayChange, (leadsOn) => { if (leadsOn) void leadOn('edit_insurance_plan', planToEdit()) })

  void dynamicSettingsService.clientFeatures().then(
    ({ mychart }) => { vm.title = commonUtils.getClaimsAndFinancialsName(mychart?.enabled) },
    () => { vm.title = commonUtils.getClaimsAndFinancialsName() })
  titlePage(() => vm.title)
  return vm
}
export type ClaimsFinancialsCtrl = NonNullable<ReturnType<typeof ClaimsFinancialsCtrl>>

/** A plan without an end is renewed yearly, so it shows the end of the current year. One that is still to begin has no `until`. */
function planDates({ member_plan_info }: ClaimsAndFinancials = {}) {
  const start = toDay(member_plan_info?.[0]?.effective_date)
  if (!start) return undefined
  const end = toDay(member_plan_info?.[0]?.end_date)
  const pastYears = Math.max(moment().diff(start, 'years'), 0)
  const long = (date: MomentInput) => moment(date).format('LL')
  const short = (date: MomentInput) => moment(date).format(translate('MM/DD/YY'))
  return {
    effective: long(start), end: long(end ?? moment(start).add(pastYears + 1, 'years').subtract(1, 'day')),
    from: short(start), until: end && start.isBefore() && short(end.diff(moment(), 'days') > 0 ? moment() : end),
  }
}

/** The claims and payments of the member alone, or of everybody on the plan. */
function costsOf(answer: ClaimsAndFinancials = {}, category: Category) {
  const isAlone = category === 'Individual'
  const history = recordsOf(isAlone ? answer.individual_payment_history : answer.payment_history)
  return {
    claimCount: numberOf(isAlone ? answer.total_individual_claims_in_past_months : answer.total_claims_in_past_months) ?? 0,
    history: history.map(({ insurance_paid, member_paid, month_name }) =>
      ({ month_name: month_name ?? '', member_paid: numberOf(member_paid) ?? 0, insurance_paid: numberOf(insurance_paid) ?? 0 })),
    bySelf: category === 'Family' ? answer.paid_by_self : answer.individual_paid_by_self,
    byInsurance: category === 'Family' ? answer.paid_by_insurance : answer.individual_paid_by_insurance,
  }
}
