import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'

/** What the client's partners offer by phone or video. */
export function VirtualHealthCtrl({ commonUtils, virtualHealthService }: Services) {
  return {
    title: commonUtils.getTranslatedTitle('virtual_health'),
    programs: loading(() => virtualHealthService.getVirtualHealthPrograms()),
    goToProgram: (id: number) => {
      void commonUtils.goToState('virtual_health_program', { id }, 'virtual_health', router.globals.params)
    },
  }
}
export type VirtualHealthCtrl = ReturnType<typeof VirtualHealthCtrl>
