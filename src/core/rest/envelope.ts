import { announceChallenges, announceRewards } from './rewards'
import type { GamificationFields } from './rewards'

interface ApiResponseEnvelope extends GamificationFields {
  data?: unknown
  is_medical_terms_accepted?: boolean
}

/** Returns an answer's `data`, or the whole answer if it has none, and announces rewards that stand beside it. */
export function unwrapResponseEnvelope(body: unknown): unknown {
  if (!body || typeof body !== 'object') return body
  const envelope = body as ApiResponseEnvelope
  announceRewards(envelope)
  if (!('data' in envelope)) return body

  announceChallenges(envelope)
  const { data, is_medical_terms_accepted } = envelope
  return 'is_medical_terms_accepted' in envelope ? { is_medical_terms_accepted, data } : data
}
