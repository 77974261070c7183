import { Orvia } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'

/** The token of an invitation to Kinfold, when one led here: past sign-in, or straight from Kinfold. */
export function inviteTokenOf(way: unknown): string | undefined {
  const { decodeParams } = Orvia.services.commonUtils
  const { back, params } = decodeParams(way)
  const ofKinfold: RouteParams | undefined = back === 'kinfold' ? params
    : back === 'login' && params?.next === 'kinfold' ? decodeParams(params.params) : undefined
  return ofKinfold?.acceptInviteToken as string | undefined
}
