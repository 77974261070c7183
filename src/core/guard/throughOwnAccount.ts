import { Orvia } from '../orvia'
import type { RouteParams } from '../routes'
import { encodeParams } from '../wayBack'

/** Parameters with which `kinfold_switch` opens a page in a helper's own account. Undefined if that account can't be found. */
export async function throughOwnAccount(page: { name: string, params: RouteParams }) {
  const username = await Orvia.services.kinfoldService.findOriginalUserUsername()
  return username ? { username, redirectTo: encodeParams(page) } : undefined
}
