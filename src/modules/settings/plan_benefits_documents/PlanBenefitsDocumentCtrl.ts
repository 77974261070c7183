import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import { plainParams, router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import type { ScreenInputs } from '@/core/screens'

const { templateUrls } = OV_CONSTANTS

/** The member's current plans and their documents. */
export function PlanBenefitsDocumentCtrl({ commonUtils, modalService, profileService }: Services, { params }: ScreenInputs) {
  const { back } = commonUtils.decodeParams(params.params)
  const open = (state: string, toParams: RouteParams = {}) =>
    void commonUtils.goToState(state, toParams, router.globals.current.name, plainParams(params))
  const ask = (templateUrl: string) =>
    modalService.open({ templateUrl, size: 'SIZE_400', windowClass: 'animate-bottom' }).result

  return reactive({
    plans: loading(async () => (await profileService.getProfile()).current_plans ?? []),
    hasWayBack: !!back && back !== 'login',
    goBack: () => { void commonUtils.goBackToState(params.params, 'dashboard') },
    openBenefits: (planIndex: number) => open('plan_benefits', { planIndex }),
    addDocument: () => open('add_document'),
    async openOptions() {
      const answer = await ask(templateUrls.planDocumentsOptionsModal).catch(() => undefined)
      if (answer === 'delete') ask(templateUrls.deleteDocumentModal).catch(() => {})
    },
  })
}
export type PlanBenefitsDocumentCtrl = ReturnType<typeof PlanBenefitsDocumentCtrl>
