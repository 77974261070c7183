import { leaveFor } from '@/core/openPage'
import { wayBackIn } from '@/core/wayBack'
import type { Wizard } from './useWizard'

/** What was wanted before the registration still follows. Sign-in itself knows whose it was. */
export function leaveForSignIn({ params: { next, next_param, params } }: Wizard) {
  const { back, params: left } = wayBackIn({ params })
  void leaveFor('login', back === 'login' ? left : { next, params: next_param })
}
