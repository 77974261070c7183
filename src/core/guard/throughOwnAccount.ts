import { Orvia } from '../orvia'
import type { RouteParams } from '../routes'
import { encodeParams } from '../wayBack'

/** What `kinfold_switch` needs to open a page as whoever has signed in, for whom they act meanwhile. Nothing, if nobody can tell who that is. */
export async function throughOwnAccount(page: { name: string, params: RouteParams }) {
  const username = await Orvia.services.kinfoldService.findOriginalUserUsername()
  return username ? { username, redirectTo: encodeParams(page) } : undefined
}
