import { leaveFor } from '@/core/openPage'
import type { RouteParams } from '@/core/routes'
import { wayBackIn } from '@/core/wayBack'
import type { Wizard } from './useWizard'

/** The page wanted before the registration. If sign-in led here, its parameters name it. */
export function wantedBefore({ params: { next, next_param, params } }: Wizard): RouteParams {
  const { back, params: left } = wayBackIn({ params })
  return back === 'login' && left ? left : { next, params: next_param }
}
export const leaveForSignIn = (wizard: Wizard) => void leaveFor('login', wantedBefore(wizard))
