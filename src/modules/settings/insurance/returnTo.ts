import { leadBack } from '@/core/openPage'
import type { Going } from '@/core/openPage'
import { readWayBack } from '@/core/wayBack'

/** Opens a screen with the way back that it had, if the member came from there. */
export function returnTo(page: 'add_insurance_plan' | 'insurance_payors', change: Going) {
  const wayBack = readWayBack()
  return leadBack(page, {}, { to: wayBack.back === page ? wayBack : {}, ...change })
}
