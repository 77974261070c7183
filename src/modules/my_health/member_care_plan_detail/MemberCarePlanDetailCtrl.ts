import { reactive, watch } from 'vue'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { pdfPatience } from '@/shared/pdf_viewer/pdfPatience'

/** A care plan as the document that the member's team wrote. */
export function MemberCarePlanDetailCtrl({ clinicalSummaryService }: Services, { params }: ScreenInputs) {
  const vm = reactive({
    plan: loading(() => clinicalSummaryService.getCarePlan(Number(params.carePlanId))),
    patience: pdfPatience(),
    goBack: () => void leadBack('clinical_summary'),
  })
  watch(() => vm.plan.data, (plan) => {
    if (!plan) return
    Orvia.rootScope.pageTitle = plan.name
    if (plan.document) vm.patience.begin()
  })
  return vm
}
export type MemberCarePlanDetailCtrl = ReturnType<typeof MemberCarePlanDetailCtrl>
