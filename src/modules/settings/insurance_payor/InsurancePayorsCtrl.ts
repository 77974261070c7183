import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { whenSent } from '@/core/sending/sending'
import { whileHere } from '@/core/whileHere'
import type { MemberInsurance, PayorOAuthConnection } from '../insurance/insurancePayorsService'
import { statusOf } from '../insurance/planStatus'
import type { PlanStatus } from '../insurance/planStatus'

const { CLIENT_SLUGS, ONBOARDING_TODOS, templateUrls, USER_INTERACTIONS } = OV_CONSTANTS

/** The member's health insurance plans: the current ones with their details, all others in groups. */
export function InsurancePayorsCtrl(services: Services) {
  const { dynamicSettingsService, insurancePayorsService, mixPanelService, onboardingService, userInteractionService } = services
  const here = whileHere()

  const vm = reactive({
    plans: loading(insurancePayorsService.getInsurancePayors),
    connections: loading(insurancePayorsService.getPayorOAuthConnections),
    groups: computed((): Record<PlanStatus, MemberInsurance[]> => {
      const groups: Record<PlanStatus, MemberInsurance[]> = { CURRENT: [], OTHER: [], EXPIRED: [], ARCHIVED: [] }
      for (const plan of vm.plans.data ?? []) groups[statusOf(plan)].push(plan)
      return groups
    }),
    /** The groups open and close together. */
    areGroupsOpen: { value: false },
    mayChange: mayChange('claims'),
    goBack: () => { void leadBack('claims_financials') },
    openPlan: ({ member_plan_id: member_id }: MemberInsurance, status: string) =>
      void openPage('insurance_status', { member_id, status }),
    openClaims: () => void openPage('claim_detail', { showHistoricClaim: true }),
    addInsurance,
  })

  function addInsurance() {
    mixPanelService.trackEvent('Insurance - Insurance Plans - Clicked Add New Insurance')
    void openPage('add_insurance_plan')
  }

  const others = here(Promise.all([onboardingService.getTodosList({}, true), dynamicSettingsService.memberDynamicSettings()]))
  others.catch(() => {})

  /** The first visit begins with an introduction. Looking at the plans completes a to-do. */
  async function welcome(plans: MemberInsurance[], connections: PayorOAuthConnection[]) {
    const [{ incomplete_task }, { client_info }] = await others
    const insurances = [...plans, ...connections]
    if (!insurances.length && THEME_CONSTANTS.APP_PORTAL === CLIENT_SLUGS.PENDRA) return

    const dialog = await here(userInteractionService.openExplainerModal(USER_INTERACTIONS.SHOW_INSURANCE_EXPLAINER_MODAL, {
      templateUrl: templateUrls.simpleExplainerModal, controller: 'InsuranceExplainerModalCtrl', size: 'SIZE_400',
      resolve: { insurances, clientName: client_info?.display_name },
    }))
    await dialog?.result.then(addInsurance, () => {})
    if (plans.length && incomplete_task.some(({ title }) => title === ONBOARDING_TODOS.VIEW_INSURANCE.id)) {
      void onboardingService.markViewInsuranceTodoComplete()
    }
  }
  whenSent(() => vm.plans.load())
  watch(() => !!vm.plans.data && !!vm.connections.data, () => {
    welcome(vm.plans.data!, vm.connections.data!).catch(() => {})
  }, { once: true })
  return vm
}
export type InsurancePayorsCtrl = ReturnType<typeof InsurancePayorsCtrl>
