import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { after } from '@/core/timers'

/** A care plan as the document that the member's team wrote. */
export function MemberCarePlanDetailCtrl({ clinicalSummaryService, commonUtils }: Services, { params }: ScreenInputs) {
  let stopWaiting = () => {}
  const vm = reactive({
    plan: loading(() => clinicalSummaryService.getCarePlan(Number(params.carePlanId))),
    /** The document didn't show in time. */
    isTooLate: false,
    show, hasArrived: () => stopWaiting(),
    goBack: () => void commonUtils.goBackToState(params.params, 'clinical_summary', { tab: 'clinical' }),
  })

  function show() {
    vm.isTooLate = false
    stopWaiting()
    stopWaiting = after(OV_CONSTANTS.POLICY_PDF_TIMEOUT, () => { vm.isTooLate = true })
  }
  watch(() => vm.plan.data, (plan) => {
    if (!plan) return
    Orvia.rootScope.pageTitle = plan.name
    if (plan.document) show()
  })
  return vm
}
export type MemberCarePlanDetailCtrl = ReturnType<typeof MemberCarePlanDetailCtrl>
