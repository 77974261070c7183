import type { RouteParams } from '../routes'
import { decodeParams } from '../wayBack'

/** The Kinfold invitation in a page's parameters, also if the page only leads on to Kinfold (`next`), as sign-in does. */
export function invitationIn(page: unknown, params: unknown): RouteParams | undefined {
  const record = typeof params === 'string' ? decodeParams(params) : (params ?? {}) as RouteParams
  const { acceptInviteToken, next } = record
  if (page === 'kinfold') return acceptInviteToken ? { acceptInviteToken } : undefined
  return next ? invitationIn(next, record.next_param ?? record.params) : undefined
}
