import { onScopeDispose } from 'vue'
import { Orvia } from '@/core/orvia'
import type { ModalOptions } from '@/shared/modal/modalService'

/** The whole area introduces itself first, then the screen. Members who have gone on meanwhile aren't held up. */
export function introduction() {
  const { myHealthService, userInteractionService } = Orvia.services
  let isHere = true
  onScopeDispose(() => { isHere = false })

  return async (interaction: string, explainer: ModalOptions) => {
    await myHealthService.provideGeneralIntro().catch(() => {})
    if (isHere) await userInteractionService.openExplainerModal(interaction, { windowClass: 'animate-bottom', ...explainer })
  }
}
