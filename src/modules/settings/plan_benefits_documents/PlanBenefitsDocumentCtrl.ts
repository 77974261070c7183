/*
 * Builds the state behind a list of the member's current plans, which are read from the profile.
 * From there the member goes on to one plan's benefits, to adding a document or to a dialog with
 * options.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { RouteParams } from '@/core/routes'
import { readWayBack } from '@/core/wayBack'

const { templateUrls } = OV_CONSTANTS

/** The member's current plans. All pages but `plan_benefits_documents.vue` are placeholders on purpose. */
export function PlanBenefitsDocumentCtrl({ modalService, profileService }: Services) {
  const { back } = readWayBack()
  const open = (state: string, toParams: RouteParams = {}) =>
    void openPage(state, toParams)
  const ask = (dialog: 'planDocumentsOptionsModal' | 'deleteDocumentModal') =>
    modalService.open<string>({ templateUrl: templateUrls[dialog], size: 'SIZE_400' }).result

  return reactive({
    plans: loading(async () => recordsOf((await profileService.getProfile()).current_plans)),
    hasWayBack: !!back && back !== 'login',
    goBack: () => { void leadBack('dashboard') },
    // Passes the position in the list, not an id. `PlanBenefitsCtrl` looks up the same index in
    // `current_plans`, which it loads again itself, so neither page may sort or filter the list
    // alone.
    openBenefits: (planIndex: number) => open('plan_benefits', { planIndex }),
    addDocument: () => open('add_document'),
    async openOptions() {
      // Dismissing the dialog rejects its result. The catch turns that into undefined, which isn't
      // 'delete', so nothing more opens.
      const answer = await ask('planDocumentsOptionsModal').catch(() => undefined)
      if (answer === 'delete') ask('deleteDocumentModal').catch(() => {})
    },
  })
}
export type PlanBenefitsDocumentCtrl = ReturnType<typeof PlanBenefitsDocumentCtrl>
