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
import { readWayBack } from '@/core/wayBack'
import { pdfPatience } from '@/shared/pdf_viewer/pdfPatience'

/** Shows the benefits document of one of the member's current plans. */
export function PlanBenefitsCtrl({ mixPanelService, profileService }: Services, { params }: ScreenInputs) {
  const { back } = readWayBack()
  const vm = reactive({
    plans: loading(async () => recordsOf((await profileService.getProfile()).current_plans)),
    plan: computed((): PlanWithBenefits | undefined => vm.plans.data?.[Number(params.planIndex ?? 0)]),
    isNotConnected: computed((): boolean => !!vm.plans.data && !vm.plans.data.length && !params.planIndex && !profileService.getPayor()),
    patience: pdfPatience(),
    mayChange: mayChange('claims'),
    /** With a connected insurer but no current plan, the page offers nothing but "Back". */
    hasWayBack: computed((): boolean =>
      (!!back && back !== 'login') || (!!vm.plans.data && !vm.plans.data.length && !!profileService.getPayor())),
    goBack: () => { void leadBack('dashboard') },
    connectInsurance: () => { void openPage('add_insurance_plan') },
  })

  // An insurer that is still being connected may bring the plan, so load the plans again afterwards.
  whenSent(() => { if (!vm.plan) void vm.plans.load() })
  watch(() => vm.plans.data, () => {
    if (!vm.plans.data) return
    if (String(params.isAddNewInsurance) === 'true' && vm.mayChange && !profileService.getPayor()) return leadOn('add_insurance_plan')
    if (!vm.plan?.plan_benefit_file) return
    mixPanelService.trackEvent(OV_CONSTANTS.VIEW_PLAN_DOCUMENT_MIXPANEL_TEXT)
    vm.patience.begin()
  })
  return vm
}
type PlanWithBenefits = NonNullable<MemberProfile['current_plans']>[number]
export type PlanBenefitsCtrl = ReturnType<typeof PlanBenefitsCtrl>
