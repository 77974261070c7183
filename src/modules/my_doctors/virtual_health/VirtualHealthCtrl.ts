import { loading } from '@/core/loading/loading'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'

export function VirtualHealthCtrl({ commonUtils, virtualHealthService }: Services) {
  return {
    title: commonUtils.getTranslatedTitle('virtual_health'),
    programs: loading(() => virtualHealthService.getVirtualHealthPrograms()),
    goToProgram: (id: number) => {
      void openPage('virtual_health_program', { id })
    },
  }
}
export type VirtualHealthCtrl = ReturnType<typeof VirtualHealthCtrl>
