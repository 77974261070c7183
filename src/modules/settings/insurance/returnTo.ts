import { leadBack } from '@/core/openPage'
import type { Going } from '@/core/openPage'
import type { RouteParams } from '@/core/routes'
import { readWayBack } from '@/core/wayBack'

/** Opens a screen again. If the member came here from it, its "Back" still leads where it did before. */
export function returnTo(page: 'add_insurance_plan' | 'id_cards' | 'insurance_payors', change: Going, params: RouteParams = {}) {
  const wayBack = readWayBack()
  return leadBack(page, params, { to: wayBack.back === page ? wayBack : {}, with: params, ...change })
}
