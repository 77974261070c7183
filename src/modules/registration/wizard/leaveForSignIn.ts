import { leaveFor } from '@/core/openPage'
import type { RouteParams } from '@/core/routes'
import { wayBackIn } from '@/core/wayBack'
import type { Wizard } from './useWizard'

/** What was wanted before the registration still follows. Sign-in itself knows whose it was. */
export function wantedBefore({ params: { next, next_param, params } }: Wizard): RouteParams {
  const { back, params: left } = wayBackIn({ params })
  return back === 'login' && left ? left : { next, params: next_param }
}
export const leaveForSignIn = (wizard: Wizard) => void leaveFor('login', wantedBefore(wizard))
