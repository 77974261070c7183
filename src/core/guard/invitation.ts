import type { RouteParams } from '../routes'
import { decodeParams } from '../wayBack'

/** The invitation to Kinfold that somebody follows to this page, or past it. It outlives all that has to come first. */
export function invitationIn(page: unknown, params: unknown): RouteParams | undefined {
  const record = typeof params === 'string' ? decodeParams(params) : (params ?? {}) as RouteParams
  const { acceptInviteToken, next } = record
  if (page === 'kinfold') return acceptInviteToken ? { acceptInviteToken } : undefined
  return next ? invitationIn(next, record.next_param ?? record.params) : undefined
}
