import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'

/** Why a member's plan does not let them into the app, or not yet. */
export function showMessageCtrl(_: Services, { params }: ScreenInputs) {
  return {
    isPlanInactive: !!params.planInactive,
    isNewMember: router.globals.current.name === 'registration_success',
    goBack: () => { void leadBack('login') },
  }
}
export type showMessageCtrl = ReturnType<typeof showMessageCtrl>
