import type { AnyController } from '@/core/controllers'
import type { ControlledModal } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import { whileHere } from '@/core/whileHere'

/** Introduces the whole health area first, then the screen, unless the member has left by then. */
export function introduction() {
  const { myHealthService, userInteractionService } = Orvia.services
  const here = whileHere()

  return async <C extends AnyController>(interaction: string, explainer: ControlledModal<C>) => {
    await here(myHealthService.provideGeneralIntro().catch(() => {}))
    await userInteractionService.openExplainerModal(interaction, explainer)
  }
}
