import { leadBack } from '@/core/openPage'
import type { Going } from '@/core/openPage'
import type { RouteParams } from '@/core/routes'
import { readWayBack } from '@/core/wayBack'

/** Opens a screen with the way back that it had, if the member came from there. */
export function returnTo(page: 'add_insurance_plan' | 'id_cards' | 'insurance_payors', change: Going, params: RouteParams = {}) {
  const wayBack = readWayBack()
  return leadBack(page, params, { to: wayBack.back === page ? wayBack : {}, with: params, ...change })
}
