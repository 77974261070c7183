import type { AnyController } from '@/core/controllers'
import type { ControlledModal } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import { whileHere } from '@/core/whileHere'

/** The whole area introduces itself first, then the screen. Members who have gone on meanwhile aren't held up. */
export function introduction() {
  const { myHealthService, userInteractionService } = Orvia.services
  const here = whileHere()

  return async <C extends AnyController>(interaction: string, explainer: ControlledModal<C>) => {
    await here(myHealthService.provideGeneralIntro().catch(() => {}))
    await userInteractionService.openExplainerModal(interaction, explainer)
  }
}
